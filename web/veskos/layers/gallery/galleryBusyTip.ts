import { DeviceBusinessState } from '../../foundation/enums/device';
import { GalleryState } from '../../foundation/enums/source';
import { PictureTransferMessage } from '../../foundation/enums/timing';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { currentDeviceManager, readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { getGalleryImport } from './galleryImportStore';
import { isTransferRunning } from './galleryTransfers';

const TIPS = {
  [DeviceBusinessState.isCaptureImage]: 'device-capture-tip',
  [DeviceBusinessState.inTheCaptureOrSaveImage]: 'device-import-tip',
} as const;

const isListed = (status: unknown): status is keyof typeof TIPS => Object.keys(TIPS).includes(String(status));

/** Says why nothing can be changed in the gallery of a device now. */
export function getGalleryBusyTip(sn: string): string | undefined {
  const { deviceName: selectDeviceName = sn, status } = readDeviceBaseInfo(sn) ?? {};
  // Before the page has read the gallery, an empty list and no free space would pass for the truth.
  const state = currentDeviceManager()?.getDeviceStoreByKey(sn, DeviceStoreKey.galleryState);
  if (state === undefined || state === GalleryState.loading) {
    return formatMessage({ id: 'device-gallery-loading-tip' });
  }
  const isImporting = getGalleryImport(sn)?.actionState === PictureTransferMessage.Importing;
  if (isImporting) return formatMessage({ id: 'device-import-tip' }, { selectDeviceName });
  return isListed(status) ? formatMessage({ id: TIPS[status] }, { selectDeviceName }) : undefined;
}

/**
 * Says why no other transfer can begin. Each device has one at a time, and a second would hide how the first one ends.
 */
export function getTransferObstacle(sn: string): string | undefined {
  const transfer = getGalleryImport(sn);
  const isRunning = transfer && isTransferRunning(transfer);
  return getGalleryBusyTip(sn) ?? (isRunning ? formatMessage({ id: transfer.actionState }) : undefined);
}
