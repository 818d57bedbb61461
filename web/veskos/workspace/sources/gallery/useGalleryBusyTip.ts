import { useEffect } from 'react';
import { deviceManager } from '../../../device/core/DeviceManager';
import { GalleryState } from '../../../foundation/enums/source';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import { getGalleryBusyTip } from '../../../layers/gallery/galleryBusyTip';
import { useGalleryImportStore } from '../../../layers/gallery/galleryImportStore';

const ASK_AGAIN_MS = 3000;

/**
 * Says why nothing can be changed in a gallery that is in view. It asks the device while that loads its gallery, since
 * no report tells of the end.
 */
export function useGalleryBusyTip(sn: string): string | undefined {
  const isLoading = useDeviceSection(sn, DeviceStoreKey.galleryState) === GalleryState.loading;
  useEffect(() => {
    if (!isLoading) return undefined;
    const read = () => void deviceManager.reloadSections(sn, [DeviceStoreKey.pictureList], 'background');
    const timer = setInterval(read, ASK_AGAIN_MS);
    return () => clearInterval(timer);
  }, [sn, isLoading]);
  useGalleryImportStore(({ galleryImportList }) => galleryImportList[sn]?.actionState);
  return getGalleryBusyTip(sn);
}
