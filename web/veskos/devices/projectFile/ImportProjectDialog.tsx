import { Alert } from 'antd';
import { useState } from 'react';
import { toast } from '../../../kit/toast/toast';
import { ActionDialog } from '../../api/changes/ActionDialog';
import type { Failure } from '../../api/client/serviceReply';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { type ImportStates, importProject } from '../../device/project/importProject';
import { matchProjectDevices } from '../../device/project/matchProjectDevices';
import { describeProjectRefusal, type OpenedProjectFile } from '../../device/project/projectFiles';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { ProjectFileContent } from '../../foundation/enums/projectFiles';
import { formatMessage as format } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { isSeen } from '../../screens/air/isScreenOnAir';
import { useScreenStore } from '../../screens/stores/screenStore';
import { type DeviceMatch, MatchRow } from './MatchRow';
import './importProject.css';

const WIDTH_PX = 860;
/** The separator between the names of a list. */
const SEPARATOR = ', ';

/**
 * The dialog for an import. It shows which device takes over which device of the file, and then how the import goes on
 * each. The devices are those of the open project, because the operator must see what an import changes.
 */
export function ImportProjectDialog({ file, onClose }: { file: OpenedProjectFile; onClose(): void }) {
  const formatMessage = useFormatMessage();
  const { filePath, info } = file;
  const devices = useDeviceListStore(({ deviceList }) => deviceList);
  const online = devices.filter((device) => device.online !== DeviceOnlineState.offline);
  const [matches, setMatches] = useState<readonly DeviceMatch[]>(() =>
    matchProjectDevices(info.devices, online, (wanted, { modelId }) => wanted.modelId === modelId).map(
      ({ sn, matchDevice, deviceParam, resourceFile }) => ({
        fileSn: sn,
        sn: matchDevice?.sn,
        deviceParam: deviceParam === 1,
        resourceFile: resourceFile === 1,
      }),
    ),
  );
  const [states, setStates] = useState<ImportStates>();
  const [isRunning, setRunning] = useState(false);

  const requested = matches.flatMap(({ fileSn, sn, deviceParam, resourceFile }) => {
    const fileType = [
      ...(resourceFile ? [ProjectFileContent.resourceFile] : []),
      ...(deviceParam ? [ProjectFileContent.deviceParam] : []),
    ];
    return fileType.length > 0 && online.some((device) => device.sn === sn) && sn ? [{ fileSn, sn, fileType }] : [];
  });
  const changed = requested
    .filter(({ fileType }) => fileType.includes(ProjectFileContent.deviceParam))
    .map(({ sn }) => sn);
  const onAir = useScreenStore(({ allScreen }) => allScreen)
    .filter((screen) => !screen.normalScreenList && screen.snList.some((sn) => changed.includes(sn)) && isSeen(screen))
    .map(({ name }) => name);

  async function act(): Promise<Failure | undefined> {
    setRunning(true);
    const failure = await importProject({ filePath, devices: requested }, setStates);
    setRunning(false);
    if (!failure) toast.success(format({ id: 'project-import-success' }));
    return failure;
  }

  return (
    <ActionDialog
      titleId="project-import-title"
      okId="import-txt"
      widthPx={WIDTH_PX}
      isDangerous={onAir.length > 0}
      obstacle={requested.length > 0 ? undefined : formatMessage({ id: 'project-no-device-select-label' })}
      act={act}
      explain={describeProjectRefusal}
      onClose={onClose}
    >
      <table className="project-matches">
        <thead>
          <tr>
            <th>{formatMessage({ id: 'project-table-header-label' })}</th>
            <th>{formatMessage({ id: 'project-online-device-label' })}</th>
            <th>{formatMessage({ id: 'project-import-params-label' })}</th>
            <th>{formatMessage({ id: 'project-export-file-label' })}</th>
            <th>{formatMessage({ id: 'operate-result-title' })}</th>
          </tr>
        </thead>
        <tbody>
          {info.devices.map((device, index) => {
            const match = matches[index];
            if (!match) return null;
            const isFree = ({ sn }: { sn: string }) => sn === match.sn || matches.every((other) => other.sn !== sn);
            return (
              <MatchRow
                key={device.sn}
                device={device}
                match={match}
                offered={online.filter((one) => one.modelId === device.modelId && isFree(one))}
                state={match.sn ? states?.[match.sn] : undefined}
                isLocked={isRunning}
                onChange={(change) =>
                  setMatches(matches.map((other) => (other === match ? { ...match, ...change } : other)))
                }
              />
            );
          })}
        </tbody>
      </table>
      {onAir.length > 0 && (
        <Alert
          type="warning"
          showIcon
          title={formatMessage({ id: 'project-import-on-air' }, { names: onAir.join(SEPARATOR) })}
        />
      )}
    </ActionDialog>
  );
}
