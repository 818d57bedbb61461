// Finds the pictures of a device, which are fetched from the device's own address.

import { atEnd } from '../../api/stores/owners';
import { VIRTUAL_DEVICE_HOST } from '../../foundation/config/requestConstants';
import { createAtom } from '../../foundation/stores/atom';
import { readDeviceBaseInfo, readDevicePictureList } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';
import { isVirtualDevice } from '../project/projectMembers';

/** Gives the name under which the import of a picture is noted. */
export const toImportKey = (sn: string, pictureId: number) => `${sn} ${pictureId}`;

/**
 * When each picture was imported, in milliseconds since the epoch. Lists only imports since the page has known the device,
 * the newest last. Under the serial number alone stands when the device last got other pictures altogether.
 */
export const pictureImportsAtom = createAtom<ReadonlyMap<string, number>>('picture-imports', new Map()); // @owner atEnd

/**
 * Notes that a picture was imported. An overwritten one keeps its path, so only this time in its address brings the new
 * one past the browser's cache.
 */
export const notePictureImport = (sn: string, pictureId: number): void => note(toImportKey(sn, pictureId));

function note(key: string): void {
  const others = [...pictureImportsAtom.get()].filter(([other]) => other !== key && !other.startsWith(`${key} `));
  pictureImportsAtom.set(new Map([...others, [key, Date.now()]]));
}

// The pictures of a backup or of another project may have the paths of the old ones.
atEnd('device', note);

export const getDeviceDomain = ({ sn, protocol, ip, port }: Pick<DeviceRecord, 'sn' | 'protocol' | 'ip' | 'port'>) =>
  `${protocol}://${isVirtualDevice(sn) ? VIRTUAL_DEVICE_HOST : ip}:${port}`;

/** Gives the address of the copy that the console shows, or nothing when the device no longer has the picture. */
export function findPictureUrl(sn: string, pictureId: number | undefined): string | undefined {
  const device = readDeviceBaseInfo(sn);
  const picture = readDevicePictureList(sn).find((one) => one.pictureId === pictureId);
  const path = picture?.path[1].url.replaceAll('\\', '/');
  if (!device || !picture || !path) return undefined;
  const url = getDeviceDomain(device) + path;
  const imports = pictureImportsAtom.get();
  const importedAt = imports.get(toImportKey(sn, picture.pictureId)) ?? imports.get(sn);
  return importedAt ? `${url}${url.includes('?') ? '&' : '?'}tempid=${picture.pictureId}_${importedAt}` : url;
}
