import { atEnd, ownedBy } from '../../api/stores/owners';
import type { LayerOnScreen } from '../../device/layerRules/layerLookup';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { readPressTime } from '../../foundation/utils/readInputTime';

/** What a press is meant for beside the look of regions, with what the operator hears when that has changed. */
const TEXTS = {
  'open project': 'switching-project-changed',
  'chosen screens': 'switching-out-of-date',
  'selected layers': 'switching-out-of-date',
  'load target': 'preset-target-changed',
  'list of presets': 'preset-list-changed',
  'preset to save over': 'preset-save-target-changed',
} satisfies Record<string, MessageId>;

type Subject = LayerOnScreen['layerIdObj'] | keyof typeof TEXTS;

/** When a press or somebody else last began to change something, by the clock of the page. */
const beginTimes = ownedBy('project', new Map<string, number>());

/** When somebody else has last changed something. */
const othersTimes = ownedBy('project', new Map<string, number>());

/** So long a press is on its way to a page that is not busy. */
const PRESS_WAY_MS = 50;

const nameOf = (subject: Subject) =>
  typeof subject === 'string' ? subject : `${subject.screenGuid} ${subject.sceneType}`;

/** With its project all ends that a press was meant for, also when that is open again at once. */
atEnd('project', () => noteChangeBegin(['open project'], readPressTime() ?? performance.now()));

/** Lists regions of these screens, both of each if nothing else is said. */
export const regionsOf = (guids: readonly string[], sceneTypes = [RegionFlag.PVW, RegionFlag.PGM]) =>
  guids.flatMap((screenGuid) => sceneTypes.map((sceneType) => ({ screenGuid, sceneType })));

/**
 * Notes that a change of these begins, with the press that the page is following. A hand that goes on with a layer, or
 * lets go of it, begins none.
 */
export function noteChangeBegin(subjects: readonly Subject[], atMs = readPressTime()): void {
  if (atMs === undefined) return;
  for (const name of subjects.map(nameOf)) beginTimes.set(name, Math.max(atMs, beginTimes.get(name) ?? 0));
}

/** Notes that somebody else has changed these. Who pressed something before does not know of it. */
export function noteOthersChange(subjects: readonly Subject[]): void {
  const nowMs = performance.now();
  noteChangeBegin(subjects, nowMs - PRESS_WAY_MS);
  for (const name of subjects.map(nameOf)) othersTimes.set(name, nowMs);
}

/** Whether somebody else has changed one of these since, whatever the operator has pressed meanwhile. */
export const haveOthersChanged = (subjects: readonly Subject[], sinceMs: number) =>
  subjects.some((subject) => (othersTimes.get(nameOf(subject)) ?? -Infinity) >= sinceMs);

const readBegin = (subject: Subject) => beginTimes.get(nameOf(subject)) ?? 0;

/** Gives the moment when something last began to change, which it does with its project too. */
export const readChangeBegin = (subject: Subject) => Math.max(readBegin('open project'), readBegin(subject));

/**
 * Why a press does not count, which is the one that the page is following if nothing else is said: the project or one of
 * these has begun to change since, by somebody else or by a later press that a busy page has taken up first. No button
 * shows this, since it is over before anybody could read it.
 */
export function findUnseenChange(
  subjects: readonly Subject[],
  pressedAtMs = readPressTime() ?? performance.now(),
): string | undefined {
  const changed = (['open project', ...subjects] as const).find((subject) => readBegin(subject) > pressedAtMs);
  return changed && formatMessage({ id: typeof changed === 'string' ? TEXTS[changed] : 'switching-look-changed' });
}
