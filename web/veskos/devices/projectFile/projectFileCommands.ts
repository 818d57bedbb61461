import { toast } from '../../../kit/toast/toast';
import { chooseFiles, chooseTarget, isHardwareConsole } from '../../api/files/chooseFiles';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { chooseProjectFile } from '../../device/project/matchProjectDevices';
import {
  describeProjectRefusal,
  exportProject,
  type OpenedProjectFile,
  PROJECT_FILE_EXTENSION,
  readOpenedFile,
} from '../../device/project/projectFiles';
import { formatMessage } from '../../foundation/messages/lookup';

/** What the shell answers when the operator has cancelled its dialog. */
const CANCELLED = 101;

/** Lets the operator choose a project file and hands it to `onOpened`. Nothing of it is imported yet. */
export async function openProjectFile(onOpened: (file: OpenedProjectFile) => void): Promise<void> {
  if (isHardwareConsole()) {
    return chooseFiles(
      { titleId: 'project-select-file-title', extensions: [PROJECT_FILE_EXTENSION] },
      async ([filePath = '']) => openFile(await window.desktopBridge?.projectImportByPath({ filePath }), onOpened),
    );
  }
  await chooseProjectFile((answer) => {
    if ((answer as { code?: number }).code === CANCELLED) return;
    const reason = openFile(answer, onOpened);
    if (reason) toast.error(reason);
  });
}

function openFile(answer: unknown, onOpened: (file: OpenedProjectFile) => void): string | undefined {
  const file = readOpenedFile(answer);
  if (!file) return formatMessage({ id: 'project-import-file-error' });
  onOpened(file);
  return undefined;
}

/** Asks for the target and writes the open project there. A message gives the result. */
export const exportOpenProject = (): Promise<void> =>
  chooseTarget(
    {
      titleId: 'project-export-title',
      name: useProjectDeviceStore.getState().project?.name ?? '',
      extension: PROJECT_FILE_EXTENSION,
    },
    async (filePath) => {
      toast.info(formatMessage({ id: 'project-export-tip' }));
      const failure = await exportProject(filePath);
      if (failure) return describeProjectRefusal(failure);
      toast.success(formatMessage({ id: 'project-export-success' }));
      return undefined;
    },
  );
