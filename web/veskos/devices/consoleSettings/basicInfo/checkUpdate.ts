import { chooseFiles } from '../../../api/files/chooseFiles';
import { logger } from '../../../foundation/logging/logger';
import { formatMessage, type MessageId } from '../../../foundation/messages/lookup';

/** The two files of a sound update package, by name. */
export interface CheckedUpdate {
  hardware: string;
  software: string;
}

/** What is wrong with a package that can be read, by the shell's answer. */
const FLAWS: Readonly<Record<number, MessageId>> = {
  103: 'console-update-other-files',
  114: 'console-update-too-large',
};

const nameOf = (path: string) => path.replace(/^.*[\\/]/, '');

/** Lets the operator choose an update package for the console, and looks into it. Only a sound one is shown. */
export const checkUpdate = (show: (update: CheckedUpdate) => void): Promise<void> =>
  chooseFiles({ titleId: 'console-update-check', snList: [], extensions: ['zip'] }, async ([filePath]) => {
    const answer = await window.desktopBridge
      ?.handleUpdate({ filePath })
      .catch((error: unknown) => void logger.error('[checkUpdate] the package could not be checked', error));
    if (answer?.code !== 0 || !('hardware' in answer.data)) {
      return formatMessage({ id: FLAWS[answer?.code ?? 0] ?? 'console-update-unreadable' });
    }
    const { hardware, software } = answer.data;
    show({ hardware: nameOf(hardware), software: nameOf(software) });
    return undefined;
  });
