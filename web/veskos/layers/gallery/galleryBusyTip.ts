import { GalleryState } from '../../foundation/enums/source';
import { PictureTransferMessage } from '../../foundation/enums/timing';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { currentDeviceManager, readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { isEditingLiveBkg } from '../liveBkg/liveBkgEditStore';
import { getGalleryImport } from './galleryImportStore';
import { isTransferRunning } from './galleryTransfers';

/** Says why nothing can be changed in the gallery of a device now. Pictures wait by themselves while it is at other work. */
export function getGalleryBusyTip(sn: string): string | undefined {
  // Before the page has read the gallery, an empty list and no free space would pass for the truth.
  const state = currentDeviceManager()?.getDeviceStoreByKey(sn, DeviceStoreKey.galleryState);
  if (state === undefined || state === GalleryState.loading) {
    return formatMessage({ id: 'device-gallery-loading-tip' });
  }
  const isImporting = getGalleryImport(sn)?.actionState === PictureTransferMessage.Importing;
  if (!isImporting) return undefined;
  return formatMessage({ id: 'device-import-tip' }, { selectDeviceName: readDeviceBaseInfo(sn)?.deviceName ?? sn });
}

/** Says why no picture can be brought in or deleted while the operating page edits a live background. */
export const getLiveBkgObstacle = (): string | undefined =>
  isEditingLiveBkg() ? formatMessage({ id: 'gallery-live-bkg' }) : undefined;

/**
 * Says why no other transfer can begin. Each device has one at a time, and a second would hide how the first one ends.
 */
export function getTransferObstacle(sn: string): string | undefined {
  const transfer = getGalleryImport(sn);
  const isRunning = transfer && isTransferRunning(transfer);
  return (
    getLiveBkgObstacle() ??
    getGalleryBusyTip(sn) ??
    (isRunning ? formatMessage({ id: transfer.actionState }) : undefined)
  );
}
