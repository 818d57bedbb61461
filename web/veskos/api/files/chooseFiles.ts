import { toast } from '../../../kit/toast/toast';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { toFileName } from '../stores/fileBrowserPath';

interface Question {
  titleId: MessageId;
}

export interface FilesQuestion extends Question {
  /** Without their dots. */
  extensions: readonly string[];
  isMultiple?: boolean;
}

export interface TargetQuestion extends Question {
  /** The proposed name, without an extension. */
  name: string;
  /** Without its dot. */
  extension: string;
}

/** Does what the files were chosen for, and gives the reason when it did not work. */
type Use<Choice> = (choice: Choice) => Promise<string | undefined>;

/** What a cancelled dialog of the shell answers. */
const CANCELLED = 101;

/** Lets the operator choose files to read. When the operator cancels, nothing happens. */
export async function chooseFiles(question: FilesQuestion, use: Use<string[]>): Promise<void> {
  const { titleId, extensions, isMultiple = false } = question;
  const answer = await window.desktopBridge?.selectFiles({
    title: formatMessage({ id: titleId }),
    buttonLabel: formatMessage({ id: 'common-action-confirm' }),
    filters: [{ name: '', extensions: [...extensions] }],
    properties: isMultiple ? ['openFile', 'multiSelections'] : ['openFile'],
  });
  await useChoice(answer, answer?.data.fileList, use);
}

/** Lets the operator choose the path of a file to write. When the operator cancels, nothing happens. */
export async function chooseTarget({ titleId, name, extension }: TargetQuestion, use: Use<string>): Promise<void> {
  const answer = await window.desktopBridge?.saveFile({
    title: formatMessage({ id: titleId }),
    buttonLabel: formatMessage({ id: 'common-action-confirm' }),
    defaultPath: toFileName(name, `.${extension}`),
    filters: [{ name: '', extensions: [extension] }],
  });
  await useChoice(answer, answer?.data.filePath, use);
}

async function useChoice<Choice>(
  answer: { code: number } | undefined,
  choice: Choice | undefined,
  use: Use<Choice>,
): Promise<void> {
  if (answer?.code === CANCELLED) return;
  const isChosen = answer?.code === ReplyCode.success && choice !== undefined;
  const reason = isChosen ? await use(choice) : formatMessage({ id: 'file-dialog-failed' });
  if (reason) toast.error(reason);
}
