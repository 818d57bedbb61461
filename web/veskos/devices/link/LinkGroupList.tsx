/*
 * Shows the project's link groups and opens the editor or the delete question for one of them.
 * Whenever the device list changes, the groups are rebuilt from it, written to the link group
 * store and read back from there, and the selection is moved along with them. The editor is open
 * while `editor` is set, which happens through the add button, through a request left in
 * `newLinkGroupAtom`, or through the parent's `editVisible` flag. The parent also decides with
 * `isEditable` whether the selected group may be edited at all.
 */
import { useEffect, useState } from 'react';
import { StateMark } from '../../../kit/controls/smallControls';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { handleEditConfirm, setSelectGroup } from '../../device/link/linkGroupCommands';
import { newLinkGroupAtom } from '../../device/link/linkGrouping';
import { type LinkGroupSelection, useLinkGroupStore } from '../../device/link/linkGroupStore';
import {
  buildLinkGroups,
  type LinkCandidate,
  type LinkGroup,
  listLinkCandidates,
  toLinkSelection,
} from '../../device/link/linkGroups';
import { SfpModuleKind } from '../../foundation/enums/cards';
import { logger } from '../../foundation/logging/logger';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { useProjectSnList } from '../home/list/useProjectSnList';
import { DisconnectDialog } from './DisconnectDialog';
import { LinkGroupEditor } from './LinkGroupEditor';

interface LinkGroupListProps {
  editVisible: boolean;
  setEditVisible(isVisible: boolean): void;
  isEditable: boolean;
}

interface EditorState {
  /** The group to edit, or nothing for a new one. */
  group?: LinkGroup;
  /**
   * These devices come first in the editor and start out ticked. Other candidates follow, without
   * those whose `sn` is already among the members.
   */
  members: readonly LinkCandidate[];
}

/** The list of the project's Link groups, with what can be done to them. */
export function LinkGroupList({ editVisible, setEditVisible, isEditable }: LinkGroupListProps) {
  const formatMessage = useFormatMessage();
  const devices = useDeviceListStore(({ deviceList }) => deviceList);
  const groups = useLinkGroupStore(({ linkGroup }) => linkGroup);
  const selection = useLinkGroupStore(({ selectedLinkInfo }) => selectedLinkInfo);
  const [editor, setEditor] = useState<EditorState>();
  const [deleted, setDeleted] = useState<LinkGroupSelection>();
  // The descriptions are followed, because they say which devices can be linked, and come after the devices.
  useDeviceStoresByKey(useProjectSnList(), DeviceStoreKey.xml);
  // Worked out on each render and not memoised by `devices`, because a description that arrives
  // later causes a render while the device list stays the same.
  const candidates = listLinkCandidates(devices);

  // The groups go into the store before the selection is matched against them. If building them
  // throws, neither is touched, so the previous groups stay on screen and the error is only
  // logged.
  useEffect(() => {
    try {
      const next = buildLinkGroups(devices);
      useLinkGroupStore.getState().setLinkGroup(next);
      followSelection(next);
    } catch (error) {
      logger.error('设备Link数据处理报错：', error);
    }
  }, [devices]);
  // The selection lives in a store that outlasts this component, so unmounting calls
  // `setSelectGroup` without a group, just as an empty list does.
  useEffect(() => () => setSelectGroup(), []);

  // The list of devices may have asked for a new group, which opens the editor.
  useEffect(() => {
    // The request is read and cleared at once, so it opens the editor a single time although this
    // effect runs again with every new device list. An empty array counts as a request and opens
    // an editor without members, while `undefined` does not.
    const asked = newLinkGroupAtom.get();
    newLinkGroupAtom.set(undefined);
    if (asked) setEditor({ members: listLinkCandidates(devices).filter(({ sn }) => asked.includes(sn)) });
  }, [devices]);

  const selected = groups.find(({ groupId }) => groupId === selection.linkInfo.linkId);
  // State is set during rendering here, and React then renders again at once. The test for
  // `!editor` keeps this from repeating without end, and it also protects an editor that is
  // already open.
  if (editVisible && isEditable && !editor && selected)
    setEditor({ group: selected, members: selected.links.map(toCandidate) });

  // The editor closes for a group that does not fit together. The page then says why.
  useEffect(() => {
    // Without this reset the parent's flag would stay true, and the block above would open the
    // editor unasked as soon as `isEditable` came back.
    if (editVisible && !isEditable) setEditVisible(false);
  }, [editVisible, isEditable, setEditVisible]);

  /** Closes this editor. After a late answer another one may be open, which stays. */
  function closeEditor(): void {
    // A callback keeps the `editor` object of the render that made it. Comparing by identity thus
    // tells whether the open editor is still the one that sent the request.
    setEditor((open) => (open === editor ? undefined : open));
    // The flag has to go together with the editor, or the next render would open the same group
    // again.
    if (editVisible) setEditVisible(false);
  }

  function edit(group: LinkGroup): void {
    // The editor is not opened here. The render after these two calls finds the selected group and
    // the raised flag and fills the editor from them, so the group must be selected as well.
    select(group);
    setEditVisible(true);
  }

  const add = (
    <IconButton
      id="add-link-group"
      icon="icon-add-line"
      label={formatMessage({ id: 'link-group-add' })}
      onClick={() => setEditor({ members: [] })}
    />
  );
  return (
    <PanelSection
      className="link-groups"
      title={formatMessage({ id: 'link-groups' })}
      note={groups.length || ''}
      tools={add}
    >
      {groups.length === 0 && <p className="no-rows">{formatMessage({ id: 'link-groups-none' })}</p>}
      <ul>
        {groups.map((group) => {
          // Identity is enough, as `selected` was found in this same array.
          const isSelected = group === selected;
          return (
            <li key={group.groupId} data-group={group.groupName}>
              <button type="button" className="group list-row" aria-pressed={isSelected} onClick={() => select(group)}>
                <strong className="ellipsis" title={group.groupName}>
                  {group.groupName}
                </strong>
                {group.links.map(({ sn, name, ip, isOnline, version }, at) => (
                  <span key={sn || at} className="member">
                    <StateMark tone={isOnline ? 'good' : 'quiet'}>{name || '--'}</StateMark>
                    <span className="quiet ellipsis">{[ip, version].filter(Boolean).join(' · ')}</span>
                  </span>
                ))}
              </button>
              <span className="commands">
                <IconButton
                  icon="icon-bianji"
                  size="small"
                  label={formatMessage({ id: 'link-group-edit' })}
                  disabled={isSelected && !isEditable}
                  onClick={() => edit(group)}
                />
                <IconButton
                  icon="icon-shanchu"
                  size="small"
                  label={formatMessage({ id: 'link-group-delete' })}
                  onClick={() => setDeleted(toLinkSelection(group))}
                />
              </span>
            </li>
          );
        })}
      </ul>
      {editor && (
        <LinkGroupEditor
          candidates={[
            ...editor.members,
            ...candidates.filter(({ sn }) => !editor.members.some((one) => one.sn === sn)),
          ]}
          chosen={editor.members.map(({ sn }) => sn).filter(Boolean)}
          groupName={editor.group?.groupName ?? ''}
          selection={editor.group && toLinkSelection(editor.group)}
          isNameTaken={(name) =>
            groups.some((other) => other.groupId !== editor.group?.groupId && other.groupName === name)
          }
          onConfirm={(selectedDevices, linkName) =>
            handleEditConfirm({
              selectedDevices,
              linkName,
              isEdit: editor.group !== undefined,
              // If this group was dissolved elsewhere, another one is selected by now.
              selectedLinkInfo: (editor.group && toLinkSelection(editor.group)) ?? selection,
              currentGroupName: editor.group?.groupName ?? '',
              onSuccess: closeEditor,
            })
          }
          onClose={closeEditor}
        />
      )}
      {deleted && <DisconnectDialog selection={deleted} onClose={() => setDeleted(undefined)} />}
    </PanelSection>
  );
}

/**
 * Turns a member of an existing group into an entry for the editor, and never a disabled one, so
 * that it can be unticked. Only null or undefined is replaced by a default: a `linkCardBoardId` of
 * 0 would be kept.
 */
const toCandidate = ({ name, ip, version, isOnline, modelId, sn, linkCardBoardId }: LinkGroup['links'][number]) => ({
  name,
  ip,
  version,
  isOnline,
  sn,
  disabled: false,
  modelId: modelId ?? 0,
  linkCardBoardId: linkCardBoardId ?? SfpModuleKind.solderedCXP,
});

/**
 * Does nothing for the group that is already selected, so a second click does not set the
 * selection again.
 */
function select(group: LinkGroup): void {
  const { linkId } = useLinkGroupStore.getState().selectedLinkInfo.linkInfo;
  if (group.groupId !== linkId) setSelectGroup(toLinkSelection(group));
}

/** Keeps a group selected. Where the selected one has gone, the first takes its place. */
function followSelection(groups: readonly LinkGroup[]): void {
  const { linkId } = useLinkGroupStore.getState().selectedLinkInfo.linkInfo;
  // With groups 4, 7 and 9 and 7 selected, 7 stays. Once 7 is gone, 4 is taken, and an empty list
  // gives undefined.
  const next = groups.find(({ groupId }) => groupId === linkId) ?? groups[0];
  // The selection is built again even if the group is the same, so that changed members reach it.
  setSelectGroup(next && toLinkSelection(next));
}
