// Fetches the pictures of the devices and decodes them for a canvas. Views of the document use `usePictureUrl` instead.

import { ownedBy } from '../../api/stores/owners';
import { logger } from '../../foundation/logging/logger';
import { createAtom } from '../../foundation/stores/atom';
import { decodePicture } from '../../foundation/utils/decodePicture';
import { fetchDeviceFile } from '../../foundation/utils/fetchDeviceFile';
import { Slots } from '../core/loadSlots';
import { Retry } from '../core/Retry';
import { findPictureUrl } from './pictureAddress';

export interface DevicePicture {
  /** The decoded picture. Absent before it has arrived, and as long as it cannot be fetched. */
  bitmap: ImageBitmap | undefined;
  /** Whether the last attempt to fetch the picture has failed. It is tried again later. */
  isMissing: boolean;
}

interface Entry {
  /** The address of the last attempt. */
  url: string;
  /** The decoded picture. Only those who draw it keep it alive. When shown nowhere it may be freed and fetched anew. */
  bitmap?: WeakRef<ImageBitmap>;
  isLoading: boolean;
  isMissing: boolean;
  isDue: boolean;
  retry: Retry;
}

const FETCH_TIMEOUT_MS = 30_000;
/** The longest side that is kept. More would only cost memory, since no display shows it. */
const LARGEST_SIDE_PX = 4096;

let largestSidePx = LARGEST_SIDE_PX; // @owner page
const entries = ownedBy('device', new Map<string, Entry>());
/** How many pictures are decoded at once. Each takes the memory of the whole picture. */
const decodings = new Slots(2);
/** The downloads of each device, two at once. One that is silent does not hold up the others. */
const downloads = ownedBy('device', new Map<string, Slots>());

/** Counts how often a picture has arrived or failed. Ask for pictures again whenever it changes. */
export const pictureRevisionAtom = createAtom('picture-revision', 0);

const tellChange = () => pictureRevisionAtom.set(pictureRevisionAtom.get() + 1);

/** Larger pictures are scaled down to what a graphics card can hold. */
export function limitPictureSide(largestTexturePx: number): void {
  largestSidePx = Math.min(largestTexturePx, LARGEST_SIDE_PX);
}

/** Gives a picture and fetches it if need be. An overwritten one stays until the new one has arrived. */
export function findDevicePicture(sn: string, pictureId: number): DevicePicture {
  const url = findPictureUrl(sn, pictureId);
  if (!url) return { bitmap: undefined, isMissing: false };

  const key = `${sn} ${pictureId}`;
  const entry = entries.get(key) ?? { url: '', isLoading: false, isMissing: false, isDue: false, retry: new Retry() };
  entries.set(key, entry);
  const bitmap = entry.bitmap?.deref();
  const isWanted = entry.url !== url || entry.isDue || !(bitmap || entry.isMissing);
  if (isWanted && !entry.isLoading) void load(entry, sn, url);
  return { bitmap, isMissing: entry.isMissing };
}

async function load(entry: Entry, sn: string, url: string): Promise<void> {
  Object.assign(entry, { url, isLoading: true, isDue: false });
  try {
    const ofDevice = downloads.get(sn) ?? new Slots(2);
    downloads.set(sn, ofDevice);
    const file = await ofDevice.use(() => fetchPicture(url));
    const bitmap = await decodings.use(() => decodeLimited(file));
    Object.assign(entry, { bitmap: new WeakRef(bitmap), isMissing: false });
    entry.retry.reset();
  } catch (error) {
    logger.warn('[pictures] a picture could not be fetched', { url }, error);
    entry.isMissing = true;
    entry.retry.later(() => {
      entry.isDue = true;
      tellChange();
    });
  }
  entry.isLoading = false;
  tellChange();
}

async function fetchPicture(url: string): Promise<Blob> {
  const response = await fetchDeviceFile(url, FETCH_TIMEOUT_MS);
  if (!response.ok) throw new Error(`status ${response.status}`);
  return response.blob();
}

async function decodeLimited(file: Blob): Promise<ImageBitmap> {
  const whole = await decodePicture(file);
  const { width, height } = whole;
  const scale = largestSidePx / Math.max(width, height);
  if (scale >= 1) return whole;
  const shrink = (side: number) => Math.max(Math.round(side * scale), 1);
  try {
    return await createImageBitmap(whole, {
      resizeWidth: shrink(width),
      resizeHeight: shrink(height),
      resizeQuality: 'high',
    });
  } finally {
    whole.close();
  }
}
