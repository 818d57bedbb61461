// The fonts that a device sets its texts in. The page fetches them from the device, to draw the texts alike.

import { describeRefusal, tellRefusal } from '../../api/changes/tellRefusal';
import { deleteFont, uploadFont } from '../../api/endpoints/fonts';
import { lastingDevice } from '../../api/stores/terms';
import { confirmOnDevices } from '../../device/core/confirmOnDevices';
import { Retry } from '../../device/core/Retry';
import { getDeviceDomain } from '../../device/pictures/pictureAddress';
import { logger } from '../../foundation/logging/logger';
import { colon } from '../../foundation/messages/colon';
import { createAtom } from '../../foundation/stores/atom';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import {
  readDeviceBaseInfo,
  readDeviceLayerList,
  readDeviceOsdFontList,
} from '../../foundation/stores/readDeviceSections';
import { fetchDeviceFile } from '../../foundation/utils/fetchDeviceFile';
import { listComponents } from './listComponents';

const FETCH_TIMEOUT_MS = 30_000;
const STAND_IN_FONT = 'sans-serif';

interface FontFile {
  /** The address of the font's file. It begins with that of the device. */
  url: string;
  name: string;
}

interface Entry {
  state: 'loading' | 'ready' | 'missing';
  retry: Retry;
}

const entries = new Map<string, Entry>(); // @owner page

/** A number that rises when a font has arrived or failed. Texts are drawn anew whenever it changes. */
export const fontRevisionAtom = createAtom('font-revision', 0);

/**
 * Gives the name of a font's family on the page. Fonts of two devices may have the same name, so the address of the
 * file is a part of it.
 */
export const toFontFamily = ({ url, name }: FontFile) => `${name} ${url}`.replace(/[^\p{L}\p{N}]+/gu, '-');

export async function fetchFont(file: FontFile, onFailure?: () => void): Promise<Response> {
  const response = await fetchDeviceFile(file.url, FETCH_TIMEOUT_MS);
  if (!response.ok) {
    onFailure?.();
    throw new Error(`Failed to fetch font: ${response.statusText}`);
  }
  const face = new FontFace(toFontFamily(file), await response.arrayBuffer());
  document.fonts.add(await face.load());
  return response;
}

/** Whether a text of the device is set in this font. */
export const isFontUsed = (sn: string, fontId: number) =>
  readDeviceLayerList(sn).some((layer) => listComponents(layer).some((component) => component.fontId === fontId));

/** Adds fonts to a device, one after the other. The refusal of one leaves the others. */
export async function addFonts(sn: string, files: readonly File[]): Promise<void> {
  const device = lastingDevice(sn);
  for (const file of files) {
    const before = readDeviceOsdFontList(sn).length;
    const failure = await confirmOnDevices(
      [sn],
      DeviceStoreKey.osdFontList,
      uploadFont({ file }, device),
      () => readDeviceOsdFontList(sn).length > before,
    );
    if (failure) tellRefusal('', failure, `${file.name}${colon()}${describeRefusal(failure)}`);
  }
}

export const removeFont = (sn: string, fontId: number) =>
  confirmOnDevices([sn], DeviceStoreKey.osdFontList, deleteFont({ ids: [fontId] }, { sn }), () =>
    readDeviceOsdFontList(sn).every(({ id }) => id !== fontId),
  );

/** Gives the family of a font as CSS, and fetches the font if need be. Until it is there, another one stands in. */
export function findFontFamily(sn: string, fontId: number): { family: string; isMissing: boolean } {
  const findFont = () => readDeviceOsdFontList(sn).find(({ id }) => id === fontId);
  const font = findFont();
  const device = readDeviceBaseInfo(sn);
  if (!font || !device) return { family: STAND_IN_FONT, isMissing: false };
  const file = { name: font.name, url: getDeviceDomain(device) + font.path };
  const entry = entries.get(file.url) ?? load(file, () => findFont() !== undefined);
  return {
    family: entry.state === 'ready' ? `"${toFontFamily(file)}", ${STAND_IN_FONT}` : STAND_IN_FONT,
    isMissing: entry.state === 'missing',
  };
}

/** Loads a font. It tries again for as long as the device offers the font. */
function load(file: FontFile, isOffered: () => boolean): Entry {
  const entry: Entry = { state: 'loading', retry: new Retry() };
  entries.set(file.url, entry);
  async function attempt(): Promise<void> {
    if (!isOffered()) return void entries.delete(file.url);
    try {
      await fetchFont(file);
      entry.state = 'ready';
    } catch (error) {
      logger.warn('[osd] a font could not be fetched', { url: file.url }, error);
      entry.state = 'missing';
      entry.retry.later(attempt);
    }
    fontRevisionAtom.set(fontRevisionAtom.get() + 1);
  }
  void attempt();
  return entry;
}
