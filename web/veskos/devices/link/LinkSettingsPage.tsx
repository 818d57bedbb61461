/*
 * Lays out the link settings: the list of groups beside the content of the selected one, or a
 * notice if there is no project or no selection. The selection comes from the link group store,
 * which the list writes and this page reads. From the members the page derives one obstacle, which
 * blocks editing in the list and is shown by the content.
 */
import { useState } from 'react';
import { useStore } from 'zustand';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { findLinkObstacle } from '../../device/link/linkChecks';
import { useLinkGroupStore } from '../../device/link/linkGroupStore';
import { FeatureInstruction } from '../../foundation/ui/instructions/FeatureInstruction';
import { NoSelectionView } from '../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { SettingsPage } from '../settingsPage/SettingsPage';
import { LinkGroupList } from './LinkGroupList';
import { LinkSourceContent } from './LinkSourceContent';
import { useLinkMembers } from './useLinkMembers';
import './linkSettings.css';

/** The page on which two devices are linked, and which says which of their inputs both can use. */
export function LinkSettingsPage() {
  const formatMessage = useFormatMessage();
  const hasProject = useProjectDeviceStore(({ project }) => project !== undefined);
  const { linkInfo, deviceSNList } = useStore(useLinkGroupStore, (state) => state.selectedLinkInfo);
  // Raised by the edit button in the content and consumed by the list, which owns the editor. That
  // is why it is kept in their common parent.
  const [isEditing, setEditing] = useState(false);
  const members = useLinkMembers(deviceSNList);
  // Without a selected group there is nothing to check, so no obstacle is reported and the list
  // stays editable.
  const obstacle = deviceSNList.length > 0 ? findLinkObstacle(members, formatMessage) : undefined;
  return (
    <SettingsPage titleId="nav-setting-link-setting" tools={<FeatureInstruction of="link" />}>
      {hasProject ? (
        <div className="link-settings">
          <LinkGroupList editVisible={isEditing} setEditVisible={setEditing} isEditable={!obstacle} />
          {linkInfo.linkId ? (
            <LinkSourceContent obstacle={obstacle} onEditGroup={() => setEditing(true)} />
          ) : (
            <NoSelectionView icon="settings-link" message={formatMessage({ id: 'link-device-empty-msg' })} />
          )}
        </div>
      ) : (
        <NoSelectionView message={formatMessage({ id: 'frame-project-none' })} />
      )}
    </SettingsPage>
  );
}
