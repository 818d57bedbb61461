import { repeatChange } from '../../api/changes/repeatChange';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { deletePicture } from '../../api/endpoints/pictures';
import { atEnd } from '../../api/stores/owners';
import { lasting } from '../../api/stores/terms';
import { deviceManager } from '../../device/core/DeviceManager';
import { findDeviceObstacle } from '../../device/settings/deviceRules';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { TransferStatus } from '../../foundation/enums/tasks';
import { PictureTransferMessage as State } from '../../foundation/enums/timing';
import { logger } from '../../foundation/logging/logger';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo, readDevicePictureList } from '../../foundation/stores/readDeviceSections';
import {
  type GalleryBefore,
  type GalleryTransfer,
  getGalleryImport,
  setGalleryImport,
  updateGalleryImport,
} from './galleryImportStore';

const HIDE_AFTER_MS = 2000;
/**
 * The most that a running transfer shows, in per cent. One that shows 100 % vanishes by itself, and one that fails at
 * the very end must stay for the operator to close.
 */
export const MOST_PERCENT_BEFORE_END = 99;
/** How much later than the reply, or than each other, reports may come. What has not been reported then is lost. */
const REPORT_LIMIT_MS = 3000;
/** The progress from which on a device holds so much of a picture that a cancel has to remove it. */
const HELD_PERCENT = 30;
const SUCCESSES: readonly State[] = [State.ImportSuccess, State.ExportSuccess, State.SaveSuccess];
const RUNNING: readonly State[] = [State.Importing, State.Exporting, State.SavePicture];

/** The way to stop the running transfer of each device, by serial number. */
const stoppers = new Map<string, AbortController>();

// A picture that waits for a device must not reach the next project there, which has other pictures under the same ids.
atEnd('device', (sn) => {
  stoppers.get(sn)?.abort();
  stoppers.delete(sn);
  setGalleryImport(sn, undefined);
});

export const isTransferRunning = (transfer: GalleryTransfer | undefined) =>
  transfer !== undefined && RUNNING.includes(transfer.actionState);

export const readPictureProgress = (sn: string) =>
  deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.pictureProgress);

const isOnline = (sn: string) => readDeviceBaseInfo(sn)?.online === DeviceOnlineState.online;
const isFree = (sn: string) => !findDeviceObstacle('upkeep', sn);

/**
 * Runs one transfer of pictures and shows how far it is. It goes on whatever the page shows. A success vanishes by
 * itself; all else stays until the operator closes it.
 */
export async function runGalleryTransfer(
  sn: string,
  { importType, actionState, ...rest }: Pick<GalleryTransfer, 'importType' | 'actionState'> & Partial<GalleryTransfer>,
  work: (signal: AbortSignal) => Promise<State>,
): Promise<void> {
  const stopper = new AbortController();
  stoppers.set(sn, stopper);
  setGalleryImport(sn, { importType, actionState, percent: 0, needImportImages: [], uploadedImages: [], ...rest });
  const stopFollowing = deviceManager.watchDevice(sn, () => showDeviceProgress(sn));
  const end = await work(stopper.signal)
    .catch((error): State => {
      logger.error('[gallery] a transfer has failed', { sn, actionState }, error);
      return State.ImportFail;
    })
    .finally(stopFollowing);
  // A cancelled transfer has ended already, and another one may have begun.
  if (stoppers.get(sn) !== stopper) return;
  stoppers.delete(sn);
  const hasWorked = SUCCESSES.includes(end);
  updateGalleryImport(sn, { actionState: end, ...(hasWorked && { percent: 100 }) });
  if (hasWorked) hideSoon(sn);
}

/** Notes how a gallery is before it gets a new picture. */
export const noteGallery = (sn: string): GalleryBefore => ({
  progress: readPictureProgress(sn),
  heldIds: new Set(readDevicePictureList(sn).map(({ pictureId }) => pictureId)),
});

/** Whether a progress is about this transfer. It may also be another console's, or left over from an earlier picture. */
const isTakingIn = (sn: string, { before }: GalleryTransfer): boolean =>
  before !== undefined &&
  hasOwnBegun(sn, before.progress) &&
  readPictureProgress(sn)?.status === TransferStatus.ongoing;

function showDeviceProgress(sn: string): void {
  const transfer = getGalleryImport(sn);
  const progress = readPictureProgress(sn);
  if (!transfer || !progress || !isTakingIn(sn, transfer)) return;
  const done = transfer.uploadedImages.length;
  const total = Math.max(done + transfer.needImportImages.length, 1);
  const percent = Math.min(Math.ceil(((done + progress.percent / 100) / total) * 100), MOST_PERCENT_BEFORE_END);
  if (percent > transfer.percent) updateGalleryImport(sn, { percent });
}

function hideSoon(sn: string): void {
  const ended = getGalleryImport(sn);
  setTimeout(() => {
    if (getGalleryImport(sn) === ended) setGalleryImport(sn, undefined);
  }, HIDE_AFTER_MS);
}

/**
 * Ends a running transfer. A device that holds much of a new picture is told to drop it. A picture that replaces
 * another one is left to the device, which would delete that one too.
 */
export function cancelGalleryTransfer(sn: string): void {
  const transfer = getGalleryImport(sn);
  const progress = readPictureProgress(sn);
  stoppers.get(sn)?.abort();
  stoppers.delete(sn);
  // A cancelled import stays in view, and says how many pictures are missing.
  const isImport = transfer?.actionState === State.Importing;
  setGalleryImport(sn, isImport ? { ...transfer, actionState: State.ImportCancel } : undefined);
  if (!transfer || !isTransferRunning(transfer) || !progress || !isTakingIn(sn, transfer)) return;
  const isNew = !transfer.before?.heldIds.has(progress.pictureId);
  if (isNew && progress.percent >= HELD_PERCENT) void dropPicture(sn, progress.pictureId);
}

async function dropPicture(sn: string, pictureId: number): Promise<void> {
  const repetition = { untilTaken: true, isStillMeant: lasting(sn) };
  const failure = await repeatChange(() => deletePicture({ pictureIds: [pictureId] }, { sn }), repetition);
  // The picture was not cancelled, and will turn up in the gallery.
  if (failure) tellRefusal(sn, failure);
}

/** Waits until a device can take another picture. False when it has gone, or when the signal comes first. */
export async function waitUntilFree(sn: string, signal: AbortSignal): Promise<boolean> {
  if (!(await waitFor(sn, () => isFree(sn), signal))) return false;
  // The end of the last picture may be reported only after the device is free, and would pass for the end of the next
  // one.
  await waitForReport(sn, () => readPictureProgress(sn)?.status !== TransferStatus.ongoing, signal);
  return isOnline(sn) && !signal.aborted;
}

/** Whether a device has told of a picture since `before`, and not of one that another console sends. */
export function hasOwnBegun(sn: string, before: ReturnType<typeof readPictureProgress>): boolean {
  const progress = readPictureProgress(sn);
  return progress !== before && !progress?.isForeign;
}

/**
 * Waits until a device has finished with a picture. Gives nothing when it has not reported how that ended, as after a
 * lost connection. `before` is its progress from before the request.
 */
export async function waitForPicture(
  sn: string,
  before: ReturnType<typeof readPictureProgress>,
  signal: AbortSignal,
): Promise<TransferStatus | undefined> {
  const hasBegun = () => hasOwnBegun(sn, before);
  const hasEnded = () => hasBegun() && readPictureProgress(sn)?.status !== TransferStatus.ongoing;
  await waitForReport(sn, () => hasBegun() || !isFree(sn), signal);
  await waitFor(sn, () => isFree(sn), signal);
  await waitForReport(sn, hasEnded, signal);
  return hasEnded() ? readPictureProgress(sn)?.status : undefined;
}

/** Waits for a report, but not for long, as it may be lost. */
function waitForReport(sn: string, hasCome: () => boolean, signal: AbortSignal): Promise<boolean> {
  // The timer keeps its controller alive. Under Node, `AbortSignal.timeout` may be collected as garbage before its time.
  const limit = new AbortController();
  const timer = setTimeout(() => limit.abort(), REPORT_LIMIT_MS);
  return waitFor(sn, hasCome, AbortSignal.any([signal, limit.signal])).finally(() => clearTimeout(timer));
}

/**
 * Waits until a gallery holds a new picture. The end of an import may be reported before the picture, and some devices
 * report only its id, so that the gallery is read again first.
 */
export const waitForNewPicture = (sn: string, isHeld: () => boolean) =>
  waitForReport(sn, isHeld, new AbortController().signal);

/** Gives what a device is awaited for, or nothing when it leaves before. One that was unplugged never answers. */
export async function unlessGone<Answer>(sn: string, answer: Promise<Answer> | undefined): Promise<Answer | undefined> {
  const answered = new AbortController();
  const gone = waitFor(sn, () => false, answered.signal).then(() => undefined);
  return Promise.race([answer, gone]).finally(() => answered.abort());
}

function waitFor(sn: string, isReached: () => boolean, signal: AbortSignal): Promise<boolean> {
  return new Promise((resolve) => {
    const stopWatching = deviceManager.watchDevice(sn, look);
    signal.addEventListener('abort', look);
    function look(): void {
      if (signal.aborted || !isOnline(sn)) end(false);
      else if (isReached()) end(true);
    }
    function end(isAsWanted: boolean): void {
      stopWatching();
      signal.removeEventListener('abort', look);
      resolve(isAsWanted);
    }
    look();
  });
}
