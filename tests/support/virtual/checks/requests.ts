// What the page sends for each press that changes what is on air.
import { TakeDirection } from '../../../../web/veskos/foundation/enums/presets';
import type { Wish } from '../Stage';

/** The request that each press leads to. */
export const REQUESTS: Partial<Record<Wish, string>> = {
  cut: 'POST vexhub/screen/cut',
  match: 'POST vexhub/screen/cut',
  take: 'POST vexhub/screen/take',
  tbar: 'POST vexhub/screen/tbar',
  freeze: 'POST vexhub/screen/freeze',
  black: 'POST vexhub/screen/ftb',
  pgmEdit: 'POST vexhub/screen/pgm-edit',
  save: 'POST vexhub/preset/create',
  load: 'POST vexhub/preset/apply',
  mosaic: 'PUT vexhub/screen/mosaic',
};

/** Requests that give the ids of layers to others. */
export const EXCHANGES = [REQUESTS.cut, REQUESTS.take, REQUESTS.tbar, REQUESTS.load];

/** Chooses which source of a backup pair is on air, and so changes the layers that show it. */
export const BACKUP_CHOICE = 'PUT system/ctrl/source-backup';

/** Finds what the operator must have asked for when the page sends this. */
export function findWish(name: string, body: string): Wish | undefined {
  const isMatch = name === REQUESTS.match && body.includes(`"direction":${TakeDirection.PGM2PVW}`);
  return (Object.keys(REQUESTS) as Wish[]).find((wish) => REQUESTS[wish] === name && (wish === 'match') === isMatch);
}
