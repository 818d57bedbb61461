import { ownedBy } from '../../api/stores/owners';
import type { LayerOnScreen } from '../../device/layerRules/layerLookup';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { readInputTime } from '../../foundation/utils/readInputTime';

/** What an input at the page can begin to change: the look of a region, or what the operator chooses for later presses. */
type Subject = LayerOnScreen['layerIdObj'] | 'load target' | 'chosen screens';

/** When an input or somebody else last began to change something, by the clock of the page. */
const beginTimes = ownedBy('project', new Map<string, number>());

const nameOf = (subject: Subject) =>
  typeof subject === 'string' ? subject : `${subject.screenGuid} ${subject.sceneType}`;

/** Lists regions of these screens, both of each if nothing else is said. */
export const regionsOf = (guids: readonly string[], sceneTypes = [RegionFlag.PVW, RegionFlag.PGM]) =>
  guids.flatMap((screenGuid) => sceneTypes.map((sceneType) => ({ screenGuid, sceneType })));

/**
 * Notes that a change of these begins, with the input that the page is following. A hand that goes on with a layer, or
 * lets go of it, begins none.
 */
export function noteChangeBegin(subjects: readonly Subject[], atMs = readInputTime()): void {
  if (atMs === undefined) return;
  for (const name of subjects.map(nameOf)) beginTimes.set(name, Math.max(atMs, beginTimes.get(name) ?? 0));
}

/**
 * Whether one of these has begun to change after this moment. What was pressed then on a busy page, which takes it up only
 * now, was not meant for that.
 */
export const hasChangeBegunSince = (atMs: number, subjects: readonly Subject[]) =>
  subjects.some((subject) => (beginTimes.get(nameOf(subject)) ?? 0) > atMs);
