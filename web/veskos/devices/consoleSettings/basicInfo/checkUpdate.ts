import { DIALOG_CANCELLED } from '../../../foundation/enums/replyCodes';
import { logger } from '../../../foundation/logging/logger';
import { formatMessage, type MessageId } from '../../../foundation/messages/lookup';

/** The two files of a sound package, or what is wrong with it. */
export type CheckedUpdate = { hardware: string; software: string } | { flawId: MessageId };

/** What the shell answers for a package that can be read, but holds other files. */
const OTHER_FILES = 103;

const nameOf = (path: string) => path.replace(/^.*[\\/]/, '');

/** Lets the operator choose an update package for the console, and looks into it. Gives nothing when that is cancelled. */
export async function checkUpdate(): Promise<CheckedUpdate | undefined> {
  const answer = await window.desktopBridge
    ?.handleUpdate({
      title: formatMessage({ id: 'console-update-check' }),
      buttonLabel: formatMessage({ id: 'common-action-confirm' }),
      filters: [{ name: '', extensions: ['zip'] }],
    })
    .catch((error: unknown) => void logger.error('[checkUpdate] the package could not be checked', error));
  if (answer?.code === DIALOG_CANCELLED) return undefined;
  if (answer?.code === 0 && 'hardware' in answer.data) {
    const { hardware, software } = answer.data;
    return { hardware: nameOf(hardware), software: nameOf(software) };
  }
  return { flawId: answer?.code === OTHER_FILES ? 'console-update-other-files' : 'console-update-unreadable' };
}
