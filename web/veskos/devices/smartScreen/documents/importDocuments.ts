import { changeAndRead } from '../../../api/changes/confirmChange';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { type Failure, isSuccess } from '../../../api/client/serviceReply';
import {
  deleteVideoStationFileSmartFileDel,
  getVideoStationFileSmartFileList,
  postVideoStationFileSmartFileAdd,
} from '../../../api/endpoints/videoStation';
import type { OnTaken } from '../../../api/files/chooseFiles';
import { keptDocuments } from '../../../device/reports/serviceData';
import { ConfigManage } from '../../../foundation/config/runtimeConfig';
import { ReplyCode } from '../../../foundation/enums/replyCodes';
import { colon } from '../../../foundation/messages/colon';
import { formatMessage, type MessageId } from '../../../foundation/messages/lookup';
import { fileListState } from '../../../foundation/stores/consoleAtoms';

const MAX_FILE_COUNT = 20;

/** The reasons by the shell's answer about a document that it does not take. */
const REASONS: Readonly<Record<number, MessageId>> = {
  104: 'wisdow.upload.file.104',
  105: 'wisdow.upload.file.105',
  106: 'wisdow.upload.file.106',
  107: 'wisdow.upload.file.107',
  108: 'wisdow.upload.file.108',
};

const changeList = (next: Partial<ReturnType<typeof fileListState.get>>) =>
  fileListState.set({ ...fileListState.get(), ...next });

/**
 * Has documents converted to PDF and given to the service, one by one. One that is not taken keeps no other from it.
 * Gives the reasons, each with the name of its document, and tells `onTaken` of the others.
 */
export async function importDocuments(paths: readonly string[], onTaken?: OnTaken): Promise<string | undefined> {
  if (paths.length > MAX_FILE_COUNT) return formatMessage({ id: 'wisdow.upload.max.num' });
  changeList({ waitingFiles: paths, uploadPercent: 0, isImporting: true });
  const reasons: string[] = [];
  try {
    for (const [place, path] of paths.entries()) {
      const reason = await importDocument(path);
      if (reason) reasons.push(`${path.split(/[\\/]/).at(-1)}${colon()}${reason}`);
      else onTaken?.(path);
      changeList({ waitingFiles: paths.slice(place + 1) });
    }
    return reasons.join('\n') || undefined;
  } finally {
    changeList({ waitingFiles: [], isImporting: false });
  }
}

async function importDocument(path: string): Promise<string | undefined> {
  // Read for each document: one that the list lacks, such as the one before this, would be overwritten by its namesake.
  const listed = await getVideoStationFileSmartFileList();
  if (!isSuccess(listed)) return describeRefusal(listed);
  const bridge = window.desktopBridge;
  const cfg = { runtime: ConfigManage.getCfg()?.runtime };
  const checked = await bridge?.handlePdfFileValidate({
    cfg,
    pathList: [path],
    fileList: (listed.data ?? []).map(({ name }) => ({ name })),
  });
  if (checked?.code !== ReplyCode.success) return explain(checked?.code);
  const { name, fileName, fileType } = checked.data;
  const made = await bridge?.handlePdfFileImport({
    cfg,
    name: encodeURIComponent(name),
    fileName: encodeURIComponent(fileName),
    fileType: encodeURIComponent(fileType),
  });
  if (made?.code !== ReplyCode.success) {
    // Only the shell's message tells this from other failures.
    return made?.message?.includes('LibreOffice') ? formatMessage({ id: 'document-no-converter' }) : explain(undefined);
  }
  const failure = await addDocument(made.data);
  return failure && describeRefusal(failure);
}

/** Gives the service a document that lies on this computer. */
export const addDocument = ({ name, path }: { name: string; path: string }): Promise<Failure | undefined> =>
  changeAndRead(postVideoStationFileSmartFileAdd([{ name, path }]), keptDocuments.read, () =>
    keptDocuments.get().some((file) => file.name === name),
  );

export const deleteDocument = (id: number): Promise<Failure | undefined> =>
  changeAndRead(deleteVideoStationFileSmartFileDel([{ id }]), keptDocuments.read, () =>
    keptDocuments.get().every((file) => file.id !== id),
  );

const explain = (code: number | undefined) => formatMessage({ id: REASONS[code ?? 0] ?? 'wisdow.upload.file.103' });
