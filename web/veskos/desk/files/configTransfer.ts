// Configurations go to files and come back on three ways: through the dialogs of a computer, on a removable disk of a
// console, and from or to a small console, whose files the shell transfers.
import { toast } from '../../../kit/toast/toast';
import { failedReply, isSuccess, type ServiceReply } from '../../api/client/serviceReply';
import { CONFIG_LIMIT_MESSAGE } from '../../api/contract/desk/keyConfigs';
import {
  exportCustomKeyConfig,
  importCustomKeyConfig,
  postVideoStationKeyCustomImportStream,
} from '../../api/endpoints/stationRequests';
import { chooseFiles, chooseFolder } from '../../api/files/chooseFiles';
import { DIALOG_CANCELLED, ReplyCode } from '../../foundation/enums/replyCodes';
import { logger } from '../../foundation/logging/logger';
import { formatMessage } from '../../foundation/messages/lookup';
import { getDeskModel } from '../configuration/activeConfig';
import { getDeskAddressee } from '../configuration/deskAddressee';
import { PROFILE_FILE_EXTENSIONS } from '../constants';
import { CustomConfigStore } from '../stores/customConfigStore';
import { refreshConfigList } from './configList';

/** The small console whose configurations are shown, if these are not the service's own. */
function getSmallConsole() {
  const addressee = getDeskAddressee();
  return addressee && 'sn' in addressee ? { sn: addressee.sn } : undefined;
}

const getExtension = () => PROFILE_FILE_EXTENSIONS[getDeskModel()];

export async function exportConfigs(configIDs: readonly number[]): Promise<void> {
  if (getSmallConsole()) return exportFromSmallConsole(configIDs);
  const { customConfigList } = CustomConfigStore.getState();
  const name = customConfigList.find(({ configID }) => configID === configIDs[0])?.configName ?? '';
  await chooseFolder({ titleId: 'export-txt', name, extension: getExtension().slice(1) }, async (path) => {
    toast.info(formatMessage({ id: 'config-export-tip' }));
    const body = { configIDs: [...configIDs], path, deviceMode: getDeskModel() };
    const reply = await exportCustomKeyConfig(body, getDeskAddressee());
    if (!isSuccess(reply)) return formatMessage({ id: 'export-config-fail' });
    toast.success(formatMessage({ id: 'export-config-success' }));
    return undefined;
  });
}

async function exportFromSmallConsole(configIDs: readonly number[]): Promise<void> {
  toast.info(formatMessage({ id: 'config-export-tip' }));
  const body = { configIDs: [...configIDs], deviceMode: getDeskModel() };
  const reply = await exportCustomKeyConfig(body, getSmallConsole());
  const resPath = isSuccess(reply) ? reply.data?.resPath : undefined;
  const saved = resPath && (await window.desktopBridge?.handleCustomKeyExport({ importData: { resPath } }).catch(note));
  if (saved?.code === DIALOG_CANCELLED) return;
  const hasWorked = saved?.code === ReplyCode.success;
  toast[hasWorked ? 'success' : 'error'](
    formatMessage({ id: hasWorked ? 'export-config-success' : 'export-config-fail' }),
  );
}

const note = (error: unknown): undefined => void logger.error('[configTransfer] the shell has failed', error);

export async function importConfigs(): Promise<void> {
  if (getSmallConsole()) return importToSmallConsole();
  const extension = getExtension().toLowerCase();
  const question = { titleId: 'import-txt', extensions: [extension.slice(1)], isMultiple: true } as const;
  await chooseFiles(question, async (paths) => {
    // A file of another model would be imported there, where nobody sees it.
    if (!paths.every((path) => path.toLowerCase().endsWith(extension)))
      return formatMessage({ id: 'file-format-invalid' });
    const flaw = await findFileFlaw(paths);
    if (flaw) return flaw;
    toast.info(formatMessage({ id: 'config-import-tip' }));
    return settleImport(await importCustomKeyConfig({ paths }, getDeskAddressee()));
  });
}

/** What the shell answers of a sound file that is for another model than its name says. */
const WRONG_MODEL = 110;

/** The shell looks into the files first: the service takes one of any model, and tells nothing of its size. */
async function findFileFlaw(path: string[]): Promise<string | undefined> {
  const importData = { deviceMode: getDeskModel() };
  const checked = await window.desktopBridge?.handleCustomKeyImport({ path, importData }).catch(note);
  if (!checked || checked.code === ReplyCode.success) return undefined;
  return formatMessage({ id: checked.code === WRONG_MODEL ? 'file-format-invalid' : 'import-config-fail' });
}

async function importToSmallConsole(): Promise<void> {
  // Another one may be chosen while the files are on their way.
  const smallConsole = getSmallConsole();
  const importData = { exetName: getExtension(), deviceMode: getDeskModel() };
  const chosen = await window.desktopBridge?.handleCustomKeyImport({ importData }).catch(note);
  if (chosen?.code === DIALOG_CANCELLED) return;
  if (chosen?.code !== ReplyCode.success) {
    toast.error(formatMessage({ id: 'file-format-invalid' }));
    return;
  }
  toast.info(formatMessage({ id: 'config-import-tip' }));
  let reply: ServiceReply = failedReply('no file');
  for (const { fileData, name, type } of chosen.data) {
    const file = new File(fileData ? [fileData as Uint8Array<ArrayBuffer>] : [], name, { type });
    reply = await postVideoStationKeyCustomImportStream(file, smallConsole);
    if (!isSuccess(reply)) break;
  }
  const flaw = await settleImport(reply);
  if (flaw) toast.error(flaw);
}

/** Gives why the files were not imported. */
async function settleImport(reply: ServiceReply): Promise<string | undefined> {
  await refreshConfigList();
  if (reply.message === CONFIG_LIMIT_MESSAGE) return formatMessage({ id: 'import-config-over-limit' });
  if (reply.code !== ReplyCode.success) return formatMessage({ id: 'import-config-fail' });
  toast.success(formatMessage({ id: 'import-config-success' }));
  return undefined;
}
