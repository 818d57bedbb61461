import { Checkbox } from 'antd';
import { useEffect, useState } from 'react';
import { SelectWithSuffix, StateMark, type Tone } from '../../../kit/controls/smallControls';
import type { DeviceImport } from '../../device/project/importProject';
import { fetchOnlineDeviceVersion, isSubcardSetMatched } from '../../device/project/matchProjectDevices';
import { ProjectFileContent } from '../../foundation/enums/projectFiles';
import { deviceDirectory } from '../../foundation/instances/currentDevice';
import type { MessageId } from '../../foundation/messages/lookup';
import type { DeviceRecord } from '../../foundation/types/device';
import type { ProjectFileDevice } from '../../foundation/types/projectFile';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import '../home/condition/condition.css';

/** A device of the file, the device that takes over its data, and the choice of these data. */
export interface DeviceMatch {
  fileSn: string;
  sn?: string;
  deviceParam: boolean;
  resourceFile: boolean;
}

interface MatchRowProps {
  device: ProjectFileDevice;
  match: DeviceMatch;
  /** The online devices to which the data may be imported. */
  offered: readonly DeviceRecord[];
  /** The progress of the import, once it has begun. */
  state?: DeviceImport;
  isLocked: boolean;
  onChange(change: Partial<DeviceMatch>): void;
}

const CONTENTS = [
  ['deviceParam', 'project-import-params-label'],
  ['resourceFile', 'project-export-file-label'],
] as const;

export function MatchRow({ device, match, offered, state, isLocked, onChange }: MatchRowProps) {
  const formatMessage = useFormatMessage();
  const online = offered.find(({ sn }) => sn === match.sn);
  const differences = useDifferences(device, online);
  return (
    <>
      <tr>
        <td>
          <strong>{device.deviceName}</strong>
          <span className="quiet">{device.ip}</span>
        </td>
        <td>
          <SelectWithSuffix<string>
            aria-label={formatMessage({ id: 'project-online-device-label' })}
            data-file-sn={device.sn}
            allowClear
            disabled={isLocked}
            placeholder={formatMessage({
              id: offered.length > 0 ? 'project-no-device-select-label' : 'project-table-device-nofound',
            })}
            value={online?.sn}
            options={offered.map(({ sn, deviceName, ip }) => ({ value: sn, label: `${deviceName} · ${ip}` }))}
            onChange={(sn) => onChange({ sn })}
          />
        </td>
        {CONTENTS.map(([name, id]) => (
          <td key={name}>
            <Checkbox
              aria-label={formatMessage({ id })}
              disabled={isLocked || !device.fileType.includes(ProjectFileContent[name])}
              checked={match[name]}
              onChange={({ target }) => onChange({ [name]: target.checked })}
            />
          </td>
        ))}
        <td>{state && <ImportState {...state} />}</td>
      </tr>
      {differences.length > 0 && (
        <tr className="differences">
          <td colSpan={5}>
            {differences.map((difference) => (
              <p key={difference}>{difference}</p>
            ))}
          </td>
        </tr>
      )}
    </>
  );
}

const ENDS: Record<Exclude<DeviceImport['state'], 'ongoing'>, [tone: Tone, textId: MessageId]> = {
  done: ['good', 'project-import-result-success'],
  failed: ['error', 'project-import-result-failed'],
  unknown: ['attention', 'project-import-result-unknown'],
};

function ImportState({ percent, state }: DeviceImport) {
  const formatMessage = useFormatMessage();
  if (state === 'ongoing') {
    return (
      <span className="device-activity">
        <progress aria-label={formatMessage({ id: 'device-project-import-loading-tip' })} value={percent} max={100} />
        <span className="percent">{Math.floor(percent)} %</span>
      </span>
    );
  }
  const [tone, id] = ENDS[state];
  return <StateMark tone={tone}>{formatMessage({ id })}</StateMark>;
}

/** Says where the firmware or the cards of the online device differ from what the file was made with. */
function useDifferences(device: ProjectFileDevice, online: DeviceRecord | undefined): string[] {
  const formatMessage = useFormatMessage();
  const sn = online?.sn;
  const hasOtherCards = useHasOtherCards(device, online);
  if (!sn) return [];
  const differences: string[] = [];
  if (device.version !== online.version) {
    differences.push(
      formatMessage(
        { id: 'project-version-not-match-tip' },
        {
          selectDeviceName: online.deviceName,
          selectDeviceIp: online.ip,
          projectSeviceName: device.deviceName,
          projectIp: device.ip,
          projectVersion: device.version,
        },
      ),
    );
  }
  if (hasOtherCards) {
    differences.push(
      formatMessage(
        { id: 'project-parts-not-match-tip' },
        { selectDeviceName: online.deviceName, selectDeviceIp: online.ip },
      ),
    );
  }
  return differences;
}

function useHasOtherCards(device: ProjectFileDevice, online: DeviceRecord | undefined): boolean {
  const [foreignSn, setForeignSn] = useState<string>();
  const { sn, ip = '', port, nodeId, protocol } = online ?? {};
  useEffect(() => {
    if (!sn) return undefined;
    let isCurrent = true;
    async function compare(online: string) {
      const token = await deviceDirectory.getDeviceToken(online);
      const version = await fetchOnlineDeviceVersion({ ...device, port, nodeId, protocol }, token, ip);
      const isVirtual = Boolean(device.virtualDeviceSubcards?.length);
      if (isCurrent && version) setForeignSn(isSubcardSetMatched(device, version, isVirtual) ? undefined : online);
    }
    void compare(sn);
    return () => {
      isCurrent = false;
    };
  }, [device, sn, ip, port, nodeId, protocol]);
  return sn !== undefined && sn === foreignSn;
}
