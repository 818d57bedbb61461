import { Alert, Checkbox } from 'antd';
import { useState } from 'react';
import { StateMark } from '../../../kit/controls/smallControls';
import { ActionDialog } from '../../api/changes/ActionDialog';
import type { Failure } from '../../api/client/serviceReply';
import { getDeviceModelDisplayName } from '../../api/stores/deviceModelName';
import { useEmptyText } from '../../device/hooks/useEmptyText';
import { findLinkObstacle } from '../../device/link/linkChecks';
import { hasOtherMembers } from '../../device/link/linkGroupCommands';
import { toggleMember } from '../../device/link/linkGrouping';
import type { LinkGroupSelection } from '../../device/link/linkGroupStore';
import { type LinkCandidate, maxCountOfLink } from '../../device/link/linkGroups';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { NAME_MAX_BYTES, TextField } from '../../foundation/ui/TextField';
import { SharedOnAir } from './SharedOnAir';
import { useLinkMembers } from './useLinkMembers';

interface LinkGroupEditorProps {
  candidates: readonly LinkCandidate[];
  chosen: readonly string[];
  groupName: string;
  /** The group that is edited. */
  selection: LinkGroupSelection | undefined;
  isNameTaken(name: string): boolean;
  onConfirm(devices: readonly LinkCandidate[], name: string): Promise<Failure | string | undefined>;
  onClose(): void;
}

/** The editor of a Link group, which makes a new one or changes one. */
export function LinkGroupEditor(props: LinkGroupEditorProps) {
  const { selection, onConfirm, onClose } = props;
  const formatMessage = useFormatMessage();
  const describeEmpty = useEmptyText();
  // What could be chosen when the group was sent. Once it is there, it would seem to have taken its name and its members.
  const [sent, setSent] = useState<LinkGroupEditorProps>();
  const { candidates, isNameTaken } = sent ?? props;
  const [name, setName] = useState(props.groupName);
  const [snList, setSnList] = useState(props.chosen);
  const members = useLinkMembers(snList);
  const picked = candidates.filter(({ sn }) => snList.includes(sn));
  const isDuplicate = isNameTaken(name.trim());
  const label = formatMessage({ id: 'link-group-name' });

  function findObstacle(): string | undefined {
    if (!name.trim()) return formatMessage({ id: 'common-input-required' }, { item: label });
    if (isDuplicate) return formatMessage({ id: 'common-name-repeat-msg' });
    if (picked.length < maxCountOfLink) return formatMessage({ id: 'link-group-needs-two' });
    return findLinkObstacle(members, formatMessage, false);
  }
  const obstacle = findObstacle();
  const mismatch = picked.length === maxCountOfLink && name.trim() && !isDuplicate ? obstacle : undefined;
  const resetsSources = selection && hasOtherMembers({ selectedDevices: picked, selectedLinkInfo: selection });

  async function confirm() {
    setSent(props);
    const failure = await onConfirm(picked, name.trim());
    if (failure) setSent(undefined);
    return failure;
  }

  return (
    <ActionDialog
      titleId={selection ? 'link-group-edit' : 'link-group-add'}
      obstacle={obstacle}
      isDangerous={Boolean(resetsSources)}
      act={confirm}
      onClose={onClose}
    >
      {(submit) => (
        <>
          <TextField
            id="link-group-name"
            label={label}
            takesFocus
            maxBytes={NAME_MAX_BYTES}
            value={name}
            flaw={isDuplicate ? formatMessage({ id: 'common-name-repeat-msg' }) : undefined}
            onChange={setName}
            onEnter={submit}
          />
          <div className="choices" data-one-tab-stop>
            {candidates.map((device) => (
              <Checkbox
                key={device.sn || device.ip}
                className="choice"
                value={device.sn}
                checked={snList.includes(device.sn)}
                disabled={device.disabled}
                title={device.disabled ? describeEmpty('link-not-supported') : undefined}
                onChange={() => setSnList(toggleMember(snList, device.sn))}
              >
                <strong className="ellipsis">{device.name || '--'}</strong>
                <StateMark tone={device.isOnline ? 'good' : 'quiet'}>
                  {formatMessage({ id: device.isOnline ? 'device-state-online' : 'offline' })}
                </StateMark>
                <span className="note quiet ellipsis">
                  {[getDeviceModelDisplayName(device), device.ip, device.version].filter(Boolean).join(' · ')}
                </span>
              </Checkbox>
            ))}
          </div>
          {mismatch && <Alert type="warning" showIcon title={mismatch} />}
          {resetsSources && !obstacle && (
            <>
              <Alert type="warning" showIcon title={formatMessage({ id: 'link-group-edit-msg' })} />
              <SharedOnAir snList={selection.deviceSNList} />
            </>
          )}
        </>
      )}
    </ActionDialog>
  );
}
