import { toast } from '../../../kit/toast/toast';
import { chooseFiles, chooseTarget, isHardwareConsole } from '../../api/files/chooseFiles';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { chooseProjectFile } from '../../device/project/matchProjectDevices';
import {
  describeProjectRefusal,
  exportProject,
  type OpenedProjectFile,
  PROJECT_FILE_EXTENSION,
  readOpenedFile,
} from '../../device/project/projectFiles';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { DIALOG_CANCELLED } from '../../foundation/enums/replyCodes';
import { logger } from '../../foundation/logging/logger';
import { formatMessage } from '../../foundation/messages/lookup';

/** Lets the operator choose a project file and hands it to `onOpened`. Nothing of it is imported yet. */
export async function openProjectFile(onOpened: (file: OpenedProjectFile) => void): Promise<void> {
  if (isHardwareConsole()) {
    return chooseFiles(
      { titleId: 'project-select-file-title', snList: [], extensions: [PROJECT_FILE_EXTENSION] },
      async ([filePath = '']) => openFile(await window.desktopBridge?.projectImportByPath({ filePath }), onOpened),
    );
  }
  try {
    await chooseProjectFile((answer) => {
      if ((answer as { code?: number }).code === DIALOG_CANCELLED) return;
      const reason = openFile(answer, onOpened);
      if (reason) toast.error(reason);
    });
  } catch (error) {
    logger.error('[project file] the dialog has failed', error);
    toast.error(formatMessage({ id: 'file-dialog-failed' }));
  }
}

function openFile(answer: unknown, onOpened: (file: OpenedProjectFile) => void): string | undefined {
  const file = readOpenedFile(answer);
  if (!file) return formatMessage({ id: 'project-import-file-error' });
  onOpened(file);
  return undefined;
}

/**
 * Asks for the target and writes the open project there. A message gives the result. The project is noted before that,
 * as another one may be opened while the target is chosen.
 */
export function exportOpenProject(): Promise<void> {
  const { identify, name = '' } = useProjectDeviceStore.getState().project ?? {};
  return chooseTarget(
    { titleId: 'project-export-title', snList: [], name, extension: PROJECT_FILE_EXTENSION },
    async (filePath) => {
      const { allDeviceList } = useDeviceListStore.getState();
      const devices = allDeviceList.filter(({ projectInfo }) => identify && projectInfo?.identify === identify);
      const present = devices.filter(({ online }) => online !== DeviceOnlineState.offline);
      const [missing] = devices.filter((device) => !present.includes(device));
      const away =
        missing && formatMessage({ id: 'mini-device-offline' }, { deviceName: missing.deviceName, ip: missing.ip });
      if (away && present.length === 0) return away;
      toast.info(formatMessage({ id: 'project-export-tip' }));
      const failure = await exportProject(filePath, present);
      if (failure) return describeProjectRefusal(failure);
      const success = formatMessage({ id: 'project-export-success' });
      // A file without this device is better than none. That is told last, since a message replaces the one before.
      if (away) toast.warning(`${success}\n${away}`);
      else toast.success(success);
      return undefined;
    },
  );
}
