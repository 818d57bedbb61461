import type { Size } from '../../../common/geometry/shapes';
import { toast } from '../../../kit/toast/toast';
import { confirmChange } from '../../api/changes/confirmChange';
import type { Failure } from '../../api/client/serviceReply';
import { postPictureCapture } from '../../api/endpoints/pictures';
import { getInterfaceThumbSize } from '../../device/connectors/interfaceState';
import { readLagging } from '../../device/core/confirmOnDevices';
import { readAgain } from '../../device/reports/readReport';
import { PictureType } from '../../foundation/enums/source';
import { TransferStatus } from '../../foundation/enums/tasks';
import { PictureTransferMessage as State } from '../../foundation/enums/timing';
import { makeUniqueName } from '../../foundation/ids/makeUniqueName';
import { colon } from '../../foundation/messages/colon';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import {
  readDeviceBaseInfo,
  readDeviceInterfaceList,
  readDevicePictureList,
  readDeviceScreenList,
} from '../../foundation/stores/readDeviceSections';
import { exceedsCount } from './checkPictures';
import { getTransferObstacle } from './galleryBusyTip';
import { updateGalleryImport } from './galleryImportStore';
import { hasOwnBegun, noteGallery, runGalleryTransfer, waitForPicture } from './galleryTransfers';
import { estimatePictureMB, GALLERY_MAX_SIDE, getDevicePictureCapacity, getPictureLimits } from './pictureLimits';

/** What a device is to take a still picture of. */
export type CaptureSource = { sn: string } & ({ screenId: number } | { interfaceId: number });

function getCaptureSourceSize(source: CaptureSource): Size | undefined {
  if ('screenId' in source) {
    return readDeviceScreenList(source.sn).find(({ screenId }) => screenId === source.screenId)?.mosaic.window;
  }
  const input = readDeviceInterfaceList(source.sn).find(({ interfaceId }) => interfaceId === source.interfaceId);
  return input && getInterfaceThumbSize(input);
}

/** Says why a device cannot capture this now: its gallery is busy or full, or the picture would be too large. */
export function checkCapturePicture(source: CaptureSource, kind = PictureType.BKG): string | undefined {
  const { sn } = source;
  const obstacle = getTransferObstacle(sn);
  if (obstacle) return obstacle;
  if (exceedsCount(sn, kind, 1)) return formatMessage({ id: 'capture-exceed-max-num' });
  const size = getCaptureSourceSize(source);
  const { alignmentWidth } = getPictureLimits(sn, kind);
  if (!size?.width || !size.height || Math.max(size.width, size.height) > GALLERY_MAX_SIDE) {
    return formatMessage({ id: 'capture-exceed-max-size' }, { size: GALLERY_MAX_SIDE });
  }
  const freeMB = getDevicePictureCapacity(sn, kind)?.freeCapacity ?? 0;
  return estimatePictureMB(size, alignmentWidth) > freeMB || freeMB === 0
    ? formatMessage({ id: 'capture-exceed-max-capacity' }, { size: freeMB })
    : undefined;
}

export const proposeCaptureName = (sn: string) =>
  makeUniqueName(
    readDevicePictureList(sn).map(({ general }) => general),
    formatMessage({ id: 'capture' }),
  );

/** Has a device put a still picture of a source into its gallery. Settles when the device has begun. */
export async function capturePicture(
  { sn, ...source }: CaptureSource,
  name: string,
  type = PictureType.BKG,
): Promise<Failure | undefined> {
  const before = noteGallery(sn);
  // A still may be taken again under the name of an older one.
  const isStored = () =>
    readDevicePictureList(sn).some(({ pictureId, general }) => general.name === name && !before.heldIds.has(pictureId));
  const hasBegun = () => hasOwnBegun(sn, before.progress) || isStored();
  const request = postPictureCapture({ ...source, type, name }, { sn });
  const failure = await confirmChange(request, () => readLagging([sn], DeviceStoreKey.pictureList, hasBegun), hasBegun);
  if (failure) {
    // The refusal may be due to an outdated page.
    readAgain(sn, DeviceStoreKey.pictureList);
    return failure;
  }
  void runGalleryTransfer(sn, { importType: type, actionState: State.SavePicture, before }, async (signal) => {
    const status = await waitForPicture(sn, before.progress, signal);
    if (signal.aborted) return State.ImportCancel;
    if (status === TransferStatus.success || (status === undefined && isStored())) return State.SaveSuccess;
    updateGalleryImport(sn, { galleryError: formatMessage({ id: 'capture-aborted' }) });
    // The gallery may not be in view, so a toast tells of the refusal.
    toast.error(`${readDeviceBaseInfo(sn)?.deviceName ?? sn}${colon()}${formatMessage({ id: 'capture-aborted' })}`);
    return State.ImportFail;
  });
  return undefined;
}
