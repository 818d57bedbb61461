// Finds the pictures of the switcher's gallery, which are fetched from its own address.
import { VIRTUAL_DEVICE_HOST } from '../../../../veskos/foundation/config/requestConstants';
import type { SwitcherState } from './switcherStore';

/** When pictures were imported, by their ids. Lists only imports since the page was opened. */
const imports = new Map<number, number>();

/**
 * Notes that a picture was imported. An overwritten one keeps its path, so only this time in its address brings the new
 * one past the browser's cache.
 */
export const notePictureImport = (pictureId: number): void => void imports.set(pictureId, Date.now());

/** Gives the address of a picture, or nothing when the switcher does not have it. */
export function findPictureUrl(
  { device, isVirtual, pictures }: Pick<SwitcherState, 'device' | 'isVirtual' | 'pictures'>,
  pictureId: number,
): string | undefined {
  const path = pictures.find((picture) => picture.pictureId === pictureId)?.path[1].url.replaceAll('\\', '/');
  if (!device || !path) return undefined;
  const url = `${device.protocol}://${isVirtual ? VIRTUAL_DEVICE_HOST : device.ip}:${device.port}${path}`;
  const importedAt = imports.get(pictureId);
  return importedAt ? `${url}${url.includes('?') ? '&' : '?'}tempid=${pictureId}_${importedAt}` : url;
}
