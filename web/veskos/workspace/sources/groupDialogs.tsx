/*
 * Lets an operator create, edit and delete groups of sources on a device. The edit dialog holds
 * the ticked members itself, takes the name from `useNameCheck`, and joins both into a draft that
 * serves the name check as well as the save. An edited group passes through `keepNewest` together
 * with the group as handed in, so that changes made elsewhere meanwhile are kept. Deleting needs
 * nothing but a confirmation.
 */
import { Checkbox } from 'antd';
import { useState } from 'react';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { isSameSource } from '../../device/sources/layerSource';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { SourceReference } from '../../foundation/types/layer';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { NAME_MAX_BYTES, TextField } from '../../foundation/ui/TextField';
import {
  deleteSourceGroup,
  findGroupNameFlaw,
  keepNewest,
  saveSourceGroup,
} from '../../inputs/sources/changeSourceGroups';
import { toSourceKey } from '../../inputs/sources/librarySource';
import { listDeviceSources } from '../../inputs/sources/listDeviceSources';
import { InputListMode } from '../../inputs/sources/sortInputInterfaces';
import type { LibraryGroup } from '../../inputs/sources/sourceGroups';
import { useNameCheck } from './useNameCheck';

interface GroupDialogProps {
  sn: string;
  onClose(): void;
}

/** The dialog for a group of sources, or without `group` for a new one. It offers the inputs without a signal too. */
export function EditGroupDialog({ sn, group, onClose }: GroupDialogProps & { group?: LibraryGroup }) {
  const formatMessage = useFormatMessage();
  // The value is not used, but the hook draws the dialog again when the inputs change. The plain
  // reads below would not do that by themselves.
  useDeviceSection(sn, DeviceStoreKey.interfaceList);
  const device = readDeviceBaseInfo(sn);
  // With no base info of the device there are no boxes to offer, and the members of an existing
  // group stay as they are.
  const sources = device ? listDeviceSources(device, InputListMode.SLOT) : [];
  // Starts with the group's own member objects. The filter below knows those by identity and keeps
  // them even if their source is no longer listed, while a source ticked here has to be in the
  // list still.
  const [ticked, setTicked] = useState<readonly SourceReference[]>(group?.sourceList ?? []);
  // A source that was ticked here and is gone by now could neither be saved nor unticked.
  const sourceList = ticked.filter(
    (member) => group?.sourceList.includes(member) || sources.some((source) => isSameSource(member, source)),
  );
  // Without a group the id is undefined, which marks the draft as a new one. The name comes in as
  // an argument, since the check and the save each supply their own.
  const toDraft = (groupName: string) => ({ groupId: group?.groupId, groupName, sourceList });
  const { obstacle, save, field } = useNameCheck(group?.groupName ?? '', (name) =>
    findGroupNameFlaw(sn, toDraft(name)),
  );
  // Shown only when the name has no obstacle of its own, as that one comes first.
  const lack = sourceList.length === 0 ? formatMessage({ id: 'source-library-group-empty' }) : undefined;

  return (
    <ActionDialog
      titleId={group ? 'source-group-edit' : 'source-library-group-new'}
      obstacle={obstacle ?? lack}
      act={() => save((name) => saveSourceGroup(sn, group ? keepNewest(sn, toDraft(name), group) : toDraft(name)))}
      onClose={onClose}
    >
      {(submit) => (
        <>
          <TextField
            id="group-name"
            label={formatMessage({ id: 'source-library-group-name' })}
            maxBytes={NAME_MAX_BYTES}
            takesFocus
            onEnter={submit}
            {...field}
          />
          <div className="choices">
            {sources.map((source) => {
              // Serves both the tick and its change. With members 1 and 3, the box of 3 leaves one
              // other, fewer than two, and is ticked; the box of 5 leaves both and is not. Ticking
              // appends the source to the end, unticking keeps the others in order.
              const others = sourceList.filter((member) => !isSameSource(member, source));
              return (
                <Checkbox
                  key={toSourceKey(source)}
                  className="choice"
                  checked={others.length < sourceList.length}
                  onChange={({ target }) => setTicked(target.checked ? [...others, source] : others)}
                >
                  <span>{source.name}</span>
                  <span className="quiet">{source.alias}</span>
                </Checkbox>
              );
            })}
          </div>
        </>
      )}
    </ActionDialog>
  );
}

/**
 * Needs no obstacle, since the group is deleted by its id whatever its members are. A failure
 * comes back through `act` to the dialog.
 */
export function DeleteGroupDialog({ sn, group, onClose }: GroupDialogProps & { group: LibraryGroup }) {
  const formatMessage = useFormatMessage();
  return (
    <ActionDialog
      titleId="source-group-delete"
      okId="common-delete"
      isDangerous
      act={() => deleteSourceGroup(sn, group.groupId)}
      onClose={onClose}
    >
      <strong>{group.path}</strong>
      <p>{formatMessage({ id: 'source-group-delete-tip' })}</p>
    </ActionDialog>
  );
}
