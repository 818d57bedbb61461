import { chooseFiles } from '../../../api/files/chooseFiles';
import { logger } from '../../../foundation/logging/logger';
import { formatMessage } from '../../../foundation/messages/lookup';

/** The two files of a sound update package, by name. */
export interface CheckedUpdate {
  hardware: string;
  software: string;
}

/** The shell's answer about a package that can be read, but holds other files. */
const OTHER_FILES = 103;

const nameOf = (path: string) => path.replace(/^.*[\\/]/, '');

/** Lets the operator choose an update package for the console, and looks into it. Only a sound one is shown. */
export const checkUpdate = (show: (update: CheckedUpdate) => void): Promise<void> =>
  chooseFiles({ titleId: 'console-update-check', extensions: ['zip'] }, async ([filePath]) => {
    const answer = await window.desktopBridge
      ?.handleUpdate({ filePath })
      .catch((error: unknown) => void logger.error('[checkUpdate] the package could not be checked', error));
    if (answer?.code !== 0 || !('hardware' in answer.data)) {
      return formatMessage({
        id: answer?.code === OTHER_FILES ? 'console-update-other-files' : 'console-update-unreadable',
      });
    }
    const { hardware, software } = answer.data;
    show({ hardware: nameOf(hardware), software: nameOf(software) });
    return undefined;
  });
