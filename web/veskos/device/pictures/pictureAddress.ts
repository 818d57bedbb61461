// Finds the pictures of a device, which are fetched from the device's own address.

import { VIRTUAL_DEVICE_HOST } from '../../foundation/config/requestConstants';
import { createAtom } from '../../foundation/stores/atom';
import { readDeviceBaseInfo, readDevicePictureList } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';
import { isVirtualDevice } from '../project/projectMembers';

/** Gives the name under which the import of a picture is noted. */
export const toImportKey = (sn: string, pictureId: number) => `${sn} ${pictureId}`;

/**
 * When each picture was imported, in milliseconds since the epoch. Lists only imports since the page was opened, the
 * newest last.
 */
export const pictureImportsAtom = createAtom<ReadonlyMap<string, number>>('picture-imports', new Map()); // @owner page

/**
 * Notes that a picture was imported. An overwritten one keeps its path, so only this time in its address brings the new
 * one past the browser's cache.
 */
export function notePictureImport(sn: string, pictureId: number): void {
  const key = toImportKey(sn, pictureId);
  const others = [...pictureImportsAtom.get()].filter(([other]) => other !== key);
  pictureImportsAtom.set(new Map([...others, [key, Date.now()]]));
}

export const getDeviceDomain = ({ sn, protocol, ip, port }: Pick<DeviceRecord, 'sn' | 'protocol' | 'ip' | 'port'>) =>
  `${protocol}://${isVirtualDevice(sn) ? VIRTUAL_DEVICE_HOST : ip}:${port}`;

/** Gives the address of the copy that the console shows, or nothing when the device no longer has the picture. */
export function findPictureUrl(sn: string, pictureId: number | undefined): string | undefined {
  const device = readDeviceBaseInfo(sn);
  const picture = readDevicePictureList(sn).find((one) => one.pictureId === pictureId);
  const path = picture?.path[1].url.replaceAll('\\', '/');
  if (!device || !picture || !path) return undefined;
  const url = getDeviceDomain(device) + path;
  const importedAt = pictureImportsAtom.get().get(toImportKey(sn, picture.pictureId));
  return importedAt ? `${url}${url.includes('?') ? '&' : '?'}tempid=${picture.pictureId}_${importedAt}` : url;
}
