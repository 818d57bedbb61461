// Writes the configurations of a desk to files, and reads them from there. The service does that itself, except for a
// small console, to which the shell carries the files.

import type { ImportedFile } from '../../../../core/back/files/fileRequests';
import { toast } from '../../../kit/toast/toast';
import { readAnswer, sendOnce } from '../../api/changes/confirmChange';
import { createOnce } from '../../api/changes/createOnce';
import { describeInDoubt } from '../../api/changes/tellRefusal';
import { type ChangeReply, cancelledReply, type Failure, failedReply } from '../../api/client/serviceReply';
import { CONFIG_LIMIT_MESSAGE } from '../../api/contract/desk/keyConfigs';
import {
  exportCustomKeyConfig,
  importCustomKeyConfig,
  postVideoStationKeyCustomImportStream,
} from '../../api/endpoints/stationRequests';
import { chooseFiles, chooseFolder, type OnTaken, toName } from '../../api/files/chooseFiles';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { logger } from '../../foundation/logging/logger';
import { colon } from '../../foundation/messages/colon';
import { formatMessage } from '../../foundation/messages/lookup';
import { getDeskModel } from '../configuration/activeConfig';
import { getDeskAddressee } from '../configuration/deskAddressee';
import { PROFILE_FILE_EXTENSIONS } from '../constants';
import { CustomConfigStore } from '../stores/customConfigStore';
import { readForChange } from './configList';

interface SmallConsole {
  sn: string;
}

/** Gives the small console whose configurations are shown, unless these are the service's own. */
function getSmallConsole(): SmallConsole | undefined {
  const addressee = getDeskAddressee();
  return addressee?.sn ? { sn: addressee.sn } : undefined;
}

const getExtension = () => PROFILE_FILE_EXTENSIONS[getDeskModel()];

export async function exportConfigs(configIDs: readonly number[]): Promise<void> {
  const { customConfigList } = CustomConfigStore.getState();
  const names = customConfigList.flatMap(({ configID, configName }) =>
    configIDs.includes(configID) ? configName : [],
  );
  // The desk is noted now, as another one may be chosen while the folder is asked for.
  const [smallConsole, addressee] = [getSmallConsole(), getDeskAddressee()];
  const body = { configIDs: [...configIDs], deviceMode: getDeskModel() };
  await chooseFolder({ titleId: 'export-txt', snList: [], names, extension: getExtension().slice(1) }, async (path) => {
    toast.info(formatMessage({ id: 'config-export-tip' }));
    const failure = smallConsole
      ? await exportFromSmallConsole(body, path, smallConsole)
      : await sendOnce(exportCustomKeyConfig({ ...body, path }, addressee));
    if (failure) return describeInDoubt(failure) ?? formatMessage({ id: 'export-config-fail' });
    toast.success(formatMessage({ id: 'export-config-success' }));
    return undefined;
  });
}

/** Exports from a small console, which makes the files. The shell fetches them from there. */
async function exportFromSmallConsole(
  body: { configIDs: number[]; deviceMode: number },
  filePath: string,
  smallConsole: SmallConsole,
): Promise<Failure | undefined> {
  const request = exportCustomKeyConfig(body, smallConsole);
  const failure = await sendOnce(request);
  // Without an answer the files may be on the console, but not here, so a second try does no harm.
  if (failure) return { ...failure, isInDoubt: undefined };
  const resPath = (await readAnswer(request))?.resPath;
  if (!resPath?.length) return failedReply('no file');
  const saved = await window.desktopBridge?.handleCustomKeyExport({ filePath, importData: { resPath } }).catch(note);
  return saved?.code === ReplyCode.success ? undefined : failedReply('not saved');
}

const note = (error: unknown): undefined => void logger.error('[configTransfer] the shell has failed', error);

export async function importConfigs(): Promise<void> {
  const [smallConsole, addressee, deviceMode] = [getSmallConsole(), getDeskAddressee(), getDeskModel()];
  const extension = getExtension().toLowerCase();
  const question = { titleId: 'import-txt', snList: [], extensions: [extension.slice(1)], isMultiple: true } as const;
  await chooseFiles(question, async (paths, onTaken) => {
    // Files of another model are refused, as they would be imported there, where nobody sees them.
    if (!paths.every((path) => path.toLowerCase().endsWith(extension)))
      return formatMessage({ id: 'file-format-invalid' });
    // The shell looks into the files first: the service takes one of any model, and does not check its size.
    const importData = { deviceMode };
    const checked = await window.desktopBridge?.handleCustomKeyImport({ path: paths, importData }).catch(note);
    if (checked && checked.code !== ReplyCode.success)
      return formatMessage({ id: checked.code === WRONG_MODEL ? 'file-format-invalid' : 'import-config-fail' });
    toast.info(formatMessage({ id: 'config-import-tip' }));
    return smallConsole
      ? sendToSmallConsole(paths, checked?.data ?? [], smallConsole, onTaken)
      : sendToConsole(paths, addressee, onTaken);
  });
}

/** Has the service read these files. Gives the reason if they were not imported. */
export const sendToConsole = (paths: readonly string[], desk = getDeskAddressee(), onTaken?: OnTaken) =>
  importEach(paths, desk, (path) => importCustomKeyConfig({ paths: [path] }, desk), onTaken);

/** The shell's answer about a sound file that is for another model than its name says. */
const WRONG_MODEL = 110;

/** Sends the content of the files to a small console, which cannot read the disks of this computer. */
const sendToSmallConsole = (
  paths: readonly string[],
  files: readonly ImportedFile[],
  smallConsole: SmallConsole,
  onTaken?: OnTaken,
) =>
  importEach(
    paths,
    smallConsole,
    (_, place) => {
      const { fileData, name = '', type } = files[place] ?? {};
      // The file may have vanished since it was looked into.
      if (!fileData) return undefined;
      const configFile = new File([fileData as Uint8Array<ArrayBuffer>], name, { type });
      return postVideoStationKeyCustomImportStream({ configFile }, smallConsole);
    },
    onTaken,
  );

/**
 * Imports files one by one, so that it is known which of them are there. A refusal ends it, and the reason then names all
 * that are not.
 */
async function importEach(
  paths: readonly string[],
  desk: Partial<SmallConsole> | undefined,
  send: (path: string, place: number) => Promise<ChangeReply> | undefined,
  onTaken?: OnTaken,
): Promise<string | undefined> {
  const known = new Set(CustomConfigStore.getState().customConfigList.map(({ configID }) => configID));
  const { read, list } = readForChange();
  for (const [place, path] of paths.entries()) {
    const isMade = () => list().filter(({ configID }) => !known.has(configID)).length > place;
    const request = async () => send(path, place) ?? cancelledReply();
    const { failure } = await createOnce(`${desk?.sn ?? ''} ${path}`, request, read, isMade);
    if (failure) return `${paths.slice(place).map(toName).join(', ')}${colon()}${describeFailure(failure)}`;
    onTaken?.(path);
  }
  toast.success(formatMessage({ id: 'import-config-success' }));
  return undefined;
}

function describeFailure(failure: Failure): string {
  if (failure.message === CONFIG_LIMIT_MESSAGE) return formatMessage({ id: 'import-config-over-limit' });
  return describeInDoubt(failure) ?? formatMessage({ id: 'import-config-fail' });
}
