/*
 * Runs an import or a capture as timed work of the device. `startTransfer` checks the device,
 * notes the incoming id and plans both the progress and the end. Those later steps compare the id
 * again, so that they do nothing once the transfer was ended early. The state of the device tells
 * which of the two transfers is running.
 */
import { DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import { ReplyCode } from '../../../web/veskos/foundation/enums/replyCodes';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { TransferStatus, TransferType } from '../../../web/veskos/foundation/enums/tasks';
import type { PictureProgress } from '../../../web/veskos/foundation/types/picture';
import { workFor } from '../deviceStatus';
import { refreshLayerSources } from '../layers/layerReports';
import { tellProgress } from '../nodes/tellProgress';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { type PictureDraft, requireGalleryReady, requireRoomFor, toPictureRecord } from './gallery';
import type { StoredPicture } from './sections';

interface Transfer {
  type: TransferType;
  state: DeviceBusinessState;
  progressTag: DeviceReportTag;
  durationMs: number;
}

export const IMPORT: Transfer = {
  type: TransferType.import,
  state: DeviceBusinessState.inTheCaptureOrSaveImage,
  progressTag: DeviceReportTag.pictureProgressTag,
  durationMs: 1500,
};

export const CAPTURE: Transfer = {
  type: TransferType.capture,
  state: DeviceBusinessState.isCaptureImage,
  progressTag: DeviceReportTag.snapshotProgressTag,
  durationMs: 1000,
};

/**
 * Undefined in any other state, so an id left behind by an interrupted transfer does not count.
 */
const findTransfer = ({ baseInfo }: DeviceState) => [IMPORT, CAPTURE].find(({ state }) => state === baseInfo.status);

/** The picture on its way into the gallery. A transfer is over once the device has left its state. */
export const getIncomingId = (device: DeviceState) => (findTransfer(device) ? device.incomingPictureId : undefined);

/** Starts a transfer. The gallery changes only at its end, so a broken one leaves a replaced picture as it was. */
export function startTransfer(
  step: Step,
  device: DeviceState,
  transfer: Transfer,
  draft: PictureDraft,
  keepFile: () => string,
): void {
  const { status } = device.baseInfo;
  // The console knows this refusal of an import by the number in brackets.
  if (status !== DeviceBusinessState.businessFree) {
    refuse(`device busy-${DeviceBusinessState.isBusy} [${status}]`, ReplyCode.busy);
  }
  requireGalleryReady(device);
  requireRoomFor(device, draft);

  const { pictureId } = draft;
  // The file is kept before the device changes. If that is refused, no id is used up and no
  // transfer has begun.
  const picture = { ...draft, file: keepFile() };
  // A new picture 5 raises 4 to 5, while replacing picture 1 leaves 4. A cancelled import has used
  // its id too.
  device.lastPictureId = Math.max(device.lastPictureId, pictureId);
  device.incomingPictureId = pictureId;

  workFor(step, device, transfer.state, transfer.durationMs, (then, held) => {
    // The transfer was ended early, or the device is offline: the picture is dropped.
    if (getIncomingId(held) !== pictureId || !held.baseInfo.online) return;
    endTransfer(then, held, TransferStatus.success);
    storePicture(then, held, picture);
  });
  // Comes after `workFor`, since progress is only reported while the device is in the state of the
  // transfer.
  tellProgress(step, device, transfer.durationMs, (then, held, percent) => {
    if (getIncomingId(held) === pictureId) reportProgress(then, held, TransferStatus.ongoing, percent);
  });
}

/** Ends a transfer early. The device stays busy for the rest of its time. */
export function endTransfer(step: Step, device: DeviceState, status: TransferStatus): void {
  // Must come before the id is cleared, as the report reads it. An early end reports 0 percent,
  // however far it had come.
  reportProgress(step, device, status, status === TransferStatus.success ? 100 : 0);
  device.incomingPictureId = undefined;
}

function reportProgress({ report }: Step, device: DeviceState, status: TransferStatus, percent: number): void {
  const transfer = findTransfer(device);
  const pictureId = device.incomingPictureId;
  if (!transfer || pictureId === undefined) refuse('no picture is being transferred');
  report(device, transfer.progressTag, { pictureId, type: transfer.type, status, percent } satisfies PictureProgress);
}

function storePicture(step: Step, device: DeviceState, picture: StoredPicture): void {
  const replaced = device.pictureList.find(({ pictureId }) => pictureId === picture.pictureId);
  // Changes the record in place, so the picture keeps its position in the list.
  if (replaced) Object.assign(replaced, picture);
  else device.pictureList.push(picture);
  step.report(device, DeviceReportTag.pictureImportTag, toPictureRecord(device, picture));
  // Layers that show a replaced picture need its new name.
  refreshLayerSources(step, device);
}
