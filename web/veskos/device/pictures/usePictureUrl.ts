import { useSyncExternalStore } from 'react';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import { findPictureUrl, pictureImportsAtom } from './pictureAddress';

/** Gives the address of a picture for a view. It changes when the picture is overwritten. */
export function usePictureUrl(sn: string, pictureId: number | undefined): string | undefined {
  useDeviceValue(sn, DeviceStoreKey.pictureList, (list) => list?.find((one) => one.pictureId === pictureId));
  return useSyncExternalStore(pictureImportsAtom.subscribe, () => findPictureUrl(sn, pictureId));
}
