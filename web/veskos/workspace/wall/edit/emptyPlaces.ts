// Places for cabinets that are still to come. Only this console knows them, so it keeps them in its own storage.

import type { Rectangle } from '../../../../common/geometry/shapes';
import { toast } from '../../../../kit/toast/toast';
import { logger } from '../../../foundation/logging/logger';
import { formatMessage } from '../../../foundation/messages/lookup';
import { DBManager } from '../../../foundation/storage/dbManager';
import { createAtom } from '../../../foundation/stores/atom';
import { type EmptyPlace, toCanvasKey } from '../diagram/wallScene';

/** The stored form of an empty place. */
export interface EmptyRecvCardRecord {
  key: string;
  /** The place on its canvas. */
  location: { x: number; y: number };
  size: { width: number; height: number };
  mac: string;
  /** The key of the canvas. */
  group: string;
  subScreenId?: number;
  /** The guid of the screen. Another screen may get the same canvas later. */
  guid: string;
}

const DATABASE = 'vesko-topology';
const TABLE = 'nodes';

export const emptyPlacesAtom = createAtom<readonly EmptyRecvCardRecord[]>('empty-cabinet-places', []); // @owner page

const openTable = async () => {
  const manager = await DBManager.getInstance().database(DATABASE, { [TABLE]: 'key, group' });
  const database = await manager.open({ name: DATABASE });
  return database.table<EmptyRecvCardRecord, string>(TABLE);
};

let isLoaded = false;

/**
 * Loads the stored places, once for a page. After that this page knows them best, also those that it could not store.
 */
export async function loadEmptyPlaces(): Promise<void> {
  if (isLoaded) return;
  isLoaded = true;
  try {
    const stored = await (await openTable()).toArray();
    const drawn = new Set(emptyPlacesAtom.get().map(({ key }) => key));
    emptyPlacesAtom.set([...stored.filter(({ key }) => !drawn.has(key)), ...emptyPlacesAtom.get()]);
  } catch (error) {
    isLoaded = false;
    logger.error('[emptyPlaces] the places could not be read', error);
  }
}

/** Stores the empty places. Gives false when that failed. They are then there until the page is closed. */
export async function saveEmptyBoxNodes(records: readonly EmptyRecvCardRecord[]): Promise<boolean> {
  const keys = new Set(records.map(({ key }) => key));
  emptyPlacesAtom.set([...emptyPlacesAtom.get().filter(({ key }) => !keys.has(key)), ...records]);
  try {
    await (await openTable()).bulkPut([...records]);
    return true;
  } catch (error) {
    console.error('存储空箱体节点报错了', error);
    toast.warning(formatMessage({ id: 'wall-places-unsaved' }));
    return false;
  }
}

export async function removeEmptyPlaces(keys: readonly string[]): Promise<void> {
  if (keys.length === 0) return;
  emptyPlacesAtom.set(emptyPlacesAtom.get().filter(({ key }) => !keys.includes(key)));
  try {
    await (await openTable()).bulkDelete([...keys]);
  } catch (error) {
    logger.error('[emptyPlaces] the places could not be removed', error);
  }
}

/** Removes the empty places on all canvases of a device. */
export async function removePlacesOf(sn: string): Promise<void> {
  await loadEmptyPlaces();
  const own = emptyPlacesAtom.get().filter(({ group }) => group.startsWith(toCanvasKey(sn, '')));
  await removeEmptyPlaces(own.map(({ key }) => key));
}

/** Moves empty places by this far. */
export const moveEmptyPlaces = (keys: readonly string[], by: { x: number; y: number }) =>
  saveEmptyBoxNodes(
    emptyPlacesAtom
      .get()
      .filter(({ key }) => keys.includes(key))
      .map((place) => ({ ...place, location: { x: place.location.x + by.x, y: place.location.y + by.y } })),
  );

/** Makes empty places of these rectangles, which are relative to the canvas. */
export const createEmptyPlaces = (guid: string, canvasKey: string, rects: readonly Rectangle[]) =>
  saveEmptyBoxNodes(
    rects.map(({ x, y, width, height }) => ({
      key: `empty_${crypto.randomUUID()}`,
      location: { x, y },
      size: { width, height },
      mac: '',
      group: canvasKey,
      guid,
    })),
  );

export const listEmptyPlaces = (records: readonly EmptyRecvCardRecord[], guid: string | undefined): EmptyPlace[] =>
  records
    .filter((record) => record.guid === guid)
    .map(({ key, location, size, group }) => ({ ...location, ...size, key, canvasKey: group }));
