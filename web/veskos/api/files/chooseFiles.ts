import { toast } from '../../../kit/toast/toast';
import { ConfigManage } from '../../foundation/config/configManage';
import { DIALOG_CANCELLED, ReplyCode } from '../../foundation/enums/replyCodes';
import { logger } from '../../foundation/logging/logger';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { createAtom } from '../../foundation/stores/atom';
import { askOperator } from '../changes/askOperator';
import { isSuccess } from '../client/serviceReply';
import { getVideoStationFileList } from '../endpoints/logs';
import { toFileName } from '../stores/fileBrowserPath';
import { atEnd } from '../stores/owners';
import { lasting } from '../stores/terms';

interface Question {
  titleId: MessageId;
  /**
   * The devices that the files are for or come from. Once one of them holds something else, as in another project, the
   * choice comes to nothing.
   */
  snList: readonly string[];
}

export interface FilesQuestion extends Question {
  /** The extensions that can be chosen, without their dots. */
  extensions: readonly string[];
  isMultiple?: boolean;
  /** The largest size of a picture. Larger ones are not offered on a removable disk. */
  maxPictureBytes?: number;
}

export interface TargetQuestion extends Question {
  /** The proposed name, without an extension. */
  name: string;
  /** The extension of the file, without its dot. */
  extension: string;
  /** Extensions that the operator may choose instead. */
  otherExtensions?: readonly string[];
  /** The files that are written, where these have their names already. Only their folder is asked for then. */
  files?: readonly string[];
  /** Names the files that are written for a chosen path, where these are not the path itself. */
  toFiles?(path: string): readonly string[];
}

export interface FolderQuestion extends Question {
  /** The names of the files that others write there, without their extension. */
  names: readonly string[];
  /** The extension of the files, without its dot. */
  extension: string;
}

export type OnTaken = (path: string) => void;

/**
 * Does what the files were chosen for. Gives the reason when it did not work. Of several files, those that did work are
 * told to `onTaken`, so that another try is about the rest alone.
 */
type Use<Choice> = (choice: Choice, onTaken?: OnTaken) => Promise<string | undefined>;

/** What the operator is to choose on a removable disk. */
export type DiskRequest = ({ files: FilesQuestion } | { target: TargetQuestion }) & { use: Use<string[]> };

/** The open request for files on a removable disk. The dialog for it stays until `use` has worked. @owner view */
export const diskRequestAtom = createAtom<DiskRequest | undefined>('disk-request', undefined);
atEnd('device', (sn) => {
  const request = diskRequestAtom.get();
  const question = request && ('files' in request ? request.files : request.target);
  if (question?.snList.includes(sn)) diskRequestAtom.set(undefined);
});

/** Uses a choice only as long as its devices hold what they held when it was asked for. */
function whileLasting<Choice>({ snList }: Question, use: Use<Choice>): Use<Choice> {
  const terms = snList.map((sn) => lasting(sn));
  return async (choice, onTaken) => (terms.every((isSame) => isSame()) ? use(choice, onTaken) : undefined);
}

/** Whether this is a hardware console, which has no desktop and no dialogs of one. Its files lie on removable disks. */
export function isHardwareConsole(): boolean {
  const { isSmallConsole, isBigConsole } = ConfigManage.getExpandCfg() ?? {};
  return Boolean(isSmallConsole || isBigConsole);
}

/** Lets the operator choose files to read. When the operator cancels, nothing happens. */
export async function chooseFiles(question: FilesQuestion, act: Use<string[]>): Promise<void> {
  const use = whileLasting(question, act);
  if (isHardwareConsole()) return diskRequestAtom.set({ files: question, use });
  const { titleId, extensions, isMultiple = false } = question;
  const answer = await window.desktopBridge
    ?.selectFiles({
      title: formatMessage({ id: titleId }),
      buttonLabel: formatMessage({ id: 'common-action-confirm' }),
      filters: [{ name: '', extensions: [...extensions] }],
      properties: isMultiple ? ['openFile', 'multiSelections'] : ['openFile'],
    })
    .catch(noteFailure);
  await useChoice(answer, answer?.data.fileList, use);
}

/** Lets the operator choose the folder for files that others name, and asks before older ones there are replaced. */
export async function chooseFolder(question: FolderQuestion, act: Use<string>): Promise<void> {
  const { titleId, snList, names, extension } = question;
  const files = names.flatMap((name) => toFileName(name, `.${extension}`) ?? []);
  if (isHardwareConsole()) {
    // A removable disk is browsed as for any other target, and only the folder of the answer counts.
    const target = { titleId, snList, name: extension, extension, files };
    return chooseTarget(target, (path) => act(path.slice(0, path.search(/[^\\/]*$/))));
  }
  const use = whileLasting(question, act);
  const answer = await window.desktopBridge
    ?.selectFiles({
      title: formatMessage({ id: titleId }),
      buttonLabel: formatMessage({ id: 'common-action-confirm' }),
      properties: ['openDirectory'],
    })
    .catch(noteFailure);
  await useChoice(answer, answer?.data.fileList?.[0], async (folder) =>
    (await mayWrite(titleId, folder, files)) ? use(folder) : undefined,
  );
}

/** Whether others may write these files into a folder. The operator is asked when they would replace older ones. */
async function mayWrite(titleId: MessageId, folder: string, files: readonly string[]): Promise<boolean> {
  const reply = await getVideoStationFileList({ dirPath: `${folder}\\` });
  // Of a folder that cannot be read, nobody knows what it holds.
  const names = isSuccess(reply) ? findReplaced(reply.data ?? [], files) : files;
  const asked = { title: formatMessage({ id: titleId }), question: formatMessage({ id: 'file-disk-replaces' }) };
  return names.length === 0 || askOperator({ ...asked, names, isAboutShow: false });
}

/** Finds the files of a folder that new ones replace. Capitals do not count, as on most disks. */
export function findReplaced(entries: readonly { filePath: string }[], written: readonly string[]): string[] {
  const names = new Set(written.map((name) => name.toLowerCase()));
  return entries.map(({ filePath }) => toName(filePath)).filter((name) => names.has(name.toLowerCase()));
}

/** Gives the name at the end of a path. */
export const toName = (path: string) => path.slice(path.search(/[^\\/]*$/));

/** Lets the operator choose the path of a file to write. When the operator cancels, nothing happens. */
export async function chooseTarget(question: TargetQuestion, act: Use<string>): Promise<void> {
  const use = whileLasting(question, act);
  if (isHardwareConsole()) {
    return diskRequestAtom.set({ target: question, use: async ([path]) => (path ? use(path) : undefined) });
  }
  const { titleId, name, extension, otherExtensions = [], toFiles } = question;
  const answer = await window.desktopBridge
    ?.saveFile({
      title: formatMessage({ id: titleId }),
      buttonLabel: formatMessage({ id: 'common-action-confirm' }),
      defaultPath: toFileName(name, `.${extension}`),
      filters: [{ name: '', extensions: [...new Set([extension, ...otherExtensions])] }],
    })
    .catch(noteFailure);
  await useChoice(answer, answer?.data.filePath, async (path) => {
    const folder = path.replace(/[\\/][^\\/]*$/, '');
    return !toFiles || (await mayWrite(titleId, folder, toFiles(path))) ? use(path) : undefined;
  });
}

const noteFailure = (error: unknown): undefined => void logger.error('[chooseFiles] the dialog has failed', error);

async function useChoice<Choice>(
  answer: { code: number } | undefined,
  choice: Choice | undefined,
  use: Use<Choice>,
): Promise<void> {
  if (answer?.code === DIALOG_CANCELLED) return;
  const isChosen = answer?.code === ReplyCode.success && choice !== undefined;
  const reason = isChosen ? await attempt(use, choice) : formatMessage({ id: 'file-dialog-failed' });
  if (reason) toast.error(reason);
}

/** Uses what was chosen. An error in doing so is told like any other reason. */
export async function attempt<Choice>(
  use: Use<Choice>,
  choice: Choice,
  onTaken?: OnTaken,
): Promise<string | undefined> {
  try {
    return await use(choice, onTaken);
  } catch (error) {
    logger.error('[chooseFiles] the chosen files could not be used', error);
    return formatMessage({ id: 'operation-failed-tip' });
  }
}
