import type { ObjectKeys } from '../model/desk/keys/keyMeaning';
import type { DeskKey } from './deskKey';

const KEYS_PER_ROW = 12;

/**
 * Lays objects onto the keys: the first row, and every other row that holds something, filled up with free keys. An
 * object without a position, or with one that is taken, comes last and is marked. So a fault of the console shows, and
 * the object is still within reach.
 */
export function placeKeys({ objects, freeKeyCommand }: ObjectKeys): DeskKey[] {
  const placed = new Map<number, DeskKey>();
  const unplaced: Omit<DeskKey, 'position'>[] = [];
  for (const { index, ...key } of objects) {
    const positions = index?.filter((position) => position >= 1 && !placed.has(position)) ?? [];
    for (const position of positions) placed.set(position, { ...key, position });
    if (positions.length === 0) unplaced.push(key);
  }
  let position = Math.max(0, ...placed.keys());
  for (const key of unplaced) placed.set(++position, { ...key, position, isUnplaced: true });

  const rows = new Set([1, ...placed.keys()].map((taken) => Math.floor((taken - 1) / KEYS_PER_ROW)));
  return [...rows]
    .sort((a, b) => a - b)
    .flatMap((row) => Array.from({ length: KEYS_PER_ROW }, (_, column) => row * KEYS_PER_ROW + column + 1))
    .map((position) => placed.get(position) ?? { position, light: 'off', notes: [], command: freeKeyCommand });
}
