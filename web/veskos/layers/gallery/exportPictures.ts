/*
 * Exports gallery pictures either through the desktop shell, which writes to a path that the
 * operator chose, or in the page, which fetches them and hands the browser one file. Both ways run
 * as a gallery transfer of the device, which supplies the abort signal and takes the final state.
 * Progress and the text of a failure go to the gallery import state of that device. A cancelled
 * export may outlive its transfer for a moment, so the code looks at the signal after each wait
 * before it writes there.
 */
import { zipSync } from 'fflate';
import { isSuccess } from '../../api/client/serviceReply';
import { getPictureExport } from '../../api/endpoints/pictures';
import { chooseTarget } from '../../api/files/chooseFiles';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { PictureVariant } from '../../foundation/enums/source';
import { PictureTransferMessage as State } from '../../foundation/enums/timing';
import { deviceDirectory } from '../../foundation/instances/currentDevice';
import { logger } from '../../foundation/logging/logger';
import { formatMessage } from '../../foundation/messages/lookup';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { PictureRecord } from '../../foundation/types/picture';
import { getTransferObstacle } from './galleryBusyTip';
import { getGalleryImport, updateGalleryImport } from './galleryImportStore';
import { MOST_PERCENT_BEFORE_END, runGalleryTransfer, unlessGone } from './galleryTransfers';

/**
 * Serves both as the pace of the percentage and as the delay before a download address is given
 * back.
 */
const TICK_MS = 200;

/** Asks for a picture in its full size. */
export const FULL_SIZE = { pictureType: PictureVariant.Origin, type: 1 } as const;

/**
 * Writes pictures of one device to a file: a single one as a picture, several as an archive. `onStart` is not called
 * when the operator chooses no file.
 */
export async function exportGalleryPictures(
  sn: string,
  pictures: readonly PictureRecord[],
  onStart: () => void,
): Promise<void> {
  const [first] = pictures;
  if (!first) return;
  // The page has no target to choose, so the start is reported at once. The promise then lasts
  // until the export ends, unlike with the shell, where it does not wait for the export.
  if (!window.desktopBridge) {
    onStart();
    return runExport(sn, first, (signal) => downloadPicturesInPage(sn, pictures, signal));
  }
  const isOne = pictures.length === 1;
  const question = { name: isOne ? first.general.name : 'image', extension: isOne ? 'bmp' : 'zip' };
  await chooseTarget({ titleId: 'export-txt', snList: [sn], ...question }, async (path) => {
    // Checked only now, because another transfer may have begun while the operator was choosing a
    // file.
    const obstacle = getTransferObstacle(sn);
    if (obstacle) return obstacle;
    onStart();
    void runExport(sn, first, (signal) => saveByShell(sn, pictures, path, signal));
    return undefined;
  });
}

/** Runs an export. Nobody tells how far it is, so its percentage only shows that the work goes on. */
const runExport = (sn: string, { pictureObj }: PictureRecord, work: (signal: AbortSignal) => Promise<State>) =>
  runGalleryTransfer(sn, { importType: pictureObj.type, actionState: State.Exporting }, async (signal) => {
    const ticker = setInterval(() => {
      const { percent = 0 } = getGalleryImport(sn) ?? {};
      // Below 90 a tick adds 10 to 29, and from there on 1. From 89 it could reach 118, so the
      // next line caps it below the value that means the end.
      const next = percent + (percent < 90 ? 10 + Math.floor(Math.random() * 20) : 1);
      // After a cancel the ticker runs on until the work has settled, and by then the state may
      // belong to another transfer.
      if (!signal.aborted) updateGalleryImport(sn, { percent: Math.min(next, MOST_PERCENT_BEFORE_END) });
    }, TICK_MS);
    return work(signal).finally(() => clearInterval(ticker));
  });

async function saveByShell(
  sn: string,
  pictures: readonly PictureRecord[],
  exportPath: string,
  signal: AbortSignal,
): Promise<State> {
  const bridge = window.desktopBridge;
  // Registered before the token is awaited, so a cancel during that wait reaches the shell too.
  signal.addEventListener('abort', () => void bridge?.handleGalleryExportCancel(exportPath));
  const pictureList = pictures.map(({ pictureId, general }) => ({
    pictureId,
    ...FULL_SIZE,
    fileName: general.name,
  }));
  const { connectUrl = '' } = readDeviceBaseInfo(sn) ?? {};
  const token = await deviceDirectory.getDeviceToken(sn);
  // Cancelled while the token was on its way: the shell must not start to write now.
  if (signal.aborted) return State.ExportCancel;
  const saved = bridge?.savePictureFile({ exportPath, exportData: { pictureList, connectUrl, token } });
  const answer = await unlessGone(sn, saved);
  // Another transfer may have begun since the cancel, and must not show this one's failure.
  if (signal.aborted) return State.ExportCancel;
  // Without an answer, as when the device has gone, the shell may still be at work and is told to
  // stop.
  if (!answer) void bridge?.handleGalleryExportCancel(exportPath);
  if (answer?.code !== ReplyCode.success) return failExport(sn, []);
  // The shell can report success and still lack some pictures. That counts as a failure which
  // names them.
  const { missingFileNames } = answer.data;
  return missingFileNames.length > 0 ? failExport(sn, missingFileNames) : State.ExportSuccess;
}

/**
 * Leaves the reason in the gallery state and returns the cancel state, so a failure differs from a
 * real cancel only by its `galleryError`. An empty list gives the general text.
 */
function failExport(sn: string, missing: readonly string[]): State {
  const galleryError =
    missing.length > 0
      ? formatMessage({ id: 'gallery-export-missing' }, { names: missing.join(', ') })
      : formatMessage({ id: 'gallery-export-failed' });
  updateGalleryImport(sn, { galleryError });
  return State.ExportCancel;
}

/** Without the shell the browser keeps the file. It is written only when the device has given every picture. */
export async function downloadPicturesInPage(
  sn: string,
  pictures: readonly PictureRecord[],
  signal: AbortSignal,
): Promise<State> {
  const missing: string[] = [];
  const files: File[] = [];
  // All requests run at once. A refused one does not stop the others, so the message can name
  // every missing picture.
  await Promise.all(
    pictures.map(async ({ pictureId, general }) => {
      const reply = await getPictureExport({ pictureId, ...FULL_SIZE }, { sn, signal });
      if (isSuccess(reply))
        files.push(new File([reply.data], `${general.name || 'unnamed'}.bmp`, { type: 'image/bmp' }));
      else missing.push(general.name);
      if (!signal.aborted) {
        const text = isSuccess(reply) ? '(图库导出成功)请求图片数据参数' : '(图库导出失败)请求图片数据时出错: ';
        logger.info(text, { pictureId, fileName: general.name });
      }
    }),
  );
  // Must come before the look at `missing`: requests that a cancel broke off would otherwise be
  // reported as missing pictures.
  if (signal.aborted) return State.ExportCancel;
  if (missing.length > 0) return failExport(sn, missing);
  const [only] = files;
  saveInBrowser(files.length === 1 && only ? only : await toArchive(files));
  return State.ExportSuccess;
}

/**
 * Packs the files in memory under distinct names, since a repeated key would overwrite the earlier
 * picture. Three files named `Dusk.bmp` become `Dusk.bmp`, `Dusk (2).bmp` and `Dusk (3).bmp`.
 */
async function toArchive(files: readonly File[]): Promise<File> {
  const entries: Record<string, Uint8Array> = {};
  for (const file of files) {
    // The extension is taken off so that a number can go before it. A slash would make a folder in
    // the archive, so `a/b.bmp` becomes `a_b.bmp`.
    const base = file.name.replace(/\.bmp$/, '').replaceAll('/', '_');
    let name = `${base}.bmp`;
    for (let number = 2; name in entries; number += 1) name = `${base} (${number}).bmp`;
    entries[name] = new Uint8Array(await file.arrayBuffer());
  }
  const archive = zipSync(entries) as Uint8Array<ArrayBuffer>;
  return new File([archive], `images_${Date.now()}.zip`, { type: 'application/zip' });
}

function saveInBrowser(file: File): void {
  const url = URL.createObjectURL(file);
  Object.assign(document.createElement('a'), { href: url, download: file.name }).click();
  // The click only starts the download. The address has to stay valid until the browser has taken
  // up the file.
  setTimeout(() => URL.revokeObjectURL(url), TICK_MS);
}
