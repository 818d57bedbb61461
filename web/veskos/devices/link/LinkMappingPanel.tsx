import { useMemo, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { useSteady } from '../../../kit/form/useSteady';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useDeviceUniformStatusStore } from '../../device/core/uniformStatusStore';
import { type LinkGroupSelection, useLinkGroupStore } from '../../device/link/linkGroupStore';
import { buildLinkDeviceNode, buildLinkMapConnections } from '../../device/link/linkMap';
import type { DeviceRecord } from '../../foundation/types/device';
import { NoSelectionView } from '../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { DisconnectDialog } from './DisconnectDialog';
import { LinkMap } from './LinkMap';

interface LinkMappingPanelProps {
  onEditGroup(): void;
  isEditable: boolean;
}

/** The panel that shows how the LINK connectors of the selected group should be cabled, and how they are. */
export function LinkMappingPanel({ onEditGroup, isEditable }: LinkMappingPanelProps) {
  const formatMessage = useFormatMessage();
  const selection = useLinkGroupStore(({ selectedLinkInfo }) => selectedLinkInfo);
  const projectDevices = useDeviceListStore(({ deviceList }) => deviceList);
  const { devices, connections } = useLinkMapModel(selection, projectDevices);
  // The group that the question is about. It stays the same, even if the group is dissolved elsewhere and another one
  // is selected.
  const [asked, setAsked] = useState<LinkGroupSelection>();
  const hasGroup = selection.linkInfo.linkId !== '';
  return (
    <section className="link-mapping">
      <header className="title-bar">
        <h2>{formatMessage({ id: 'link-mapping-title' })}</h2>
        {isEditable && (
          <KitButton size="small" data-command="edit" disabled={!hasGroup} onClick={onEditGroup}>
            {formatMessage({ id: 'common-nav-edit' })}
          </KitButton>
        )}
        <KitButton
          size="small"
          danger
          data-command="disconnect"
          disabled={!hasGroup}
          onClick={() => setAsked(selection)}
        >
          {formatMessage({ id: 'link-group-delete' })}
        </KitButton>
      </header>
      {devices.length > 0 ? (
        <LinkMap devices={devices} connections={connections} />
      ) : (
        <NoSelectionView icon="frame-disconnected" message={formatMessage({ id: 'link-device-offline' })} />
      )}
      {asked && <DisconnectDialog selection={asked} onClose={() => setAsked(undefined)} />}
    </section>
  );
}

/** The records of the devices are followed, so a port shows its state as soon as it is reported. */
export function useLinkMapModel(
  { linkInfo, deviceSNList }: LinkGroupSelection,
  projectDevices: readonly DeviceRecord[],
  groupDevices: readonly DeviceRecord[] = projectDevices.filter(({ sn }) => deviceSNList.includes(sn)),
) {
  const statuses = useDeviceUniformStatusStore(({ deviceUniformStatusData }) => deviceUniformStatusData);
  const members = linkInfo.linkId ? groupDevices : [];
  const devices = useSteady(members.map((device, index) => buildLinkDeviceNode(device, index, statuses)));
  return useMemo(
    () => ({ devices, connections: devices.length > 0 ? buildLinkMapConnections(devices) : [] }),
    [devices],
  );
}
