import { ownedBy } from '../../api/stores/owners';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { noteMissedReports } from './missedReports';

/** What the page is doing on a device, until that is over and answered. `from` is the first number of its requests. */
interface Work {
  from: number;
  settled: Promise<unknown>;
  /** When a preset that is being loaded may begin to replace settings. Other work replaces none. */
  replacesFromMs: number | undefined;
}

/** What is under way, by serial number. */
const underWay: Map<string, Set<Work>> = ownedBy('device', new Map());

/**
 * Keeps what is drawn on these devices from now on, such as by a gesture, until it is over and answered. Meanwhile nobody
 * reads them without need. An edit or a load builds on what a reading tells. It gives `Infinity` as `from`, which keeps
 * nothing.
 */
export function holdRereadsUntil(
  snList: readonly string[],
  settled: Promise<unknown>,
  from = tagSequence.newest() + 1,
  replacesFromMs?: number,
): void {
  const work = { from, settled, replacesFromMs };
  for (const sn of snList) underWay.set(sn, (underWay.get(sn) ?? new Set()).add(work));
  const end = () => {
    for (const sn of snList) underWay.get(sn)?.delete(work);
  };
  void settled.then(end, end);
}

/** For how long a change may be on its way that leaves before a preset or a take replaces it. */
export const ON_ITS_WAY_MS = 500;

/**
 * Notes that a preset is being loaded. At the end of its fade it replaces the settings that it holds. So from shortly before
 * that until the load is over, they must not be changed on these devices.
 */
export function holdLoadedUntil(snList: readonly string[], outcome: Promise<unknown>, fadeMs: number): void {
  holdRereadsUntil(snList, outcome, Infinity, performance.now() + fadeMs - ON_ITS_WAY_MS);
  // A hand that holds a setting meanwhile keeps the page from reading what has come, and must not write the old back.
  const isHeld = (sn: string) => (findUnanswered(sn) ?? Infinity) < Infinity;
  const noteHeld = () => {
    for (const sn of snList.filter(isHeld)) noteMissedReports(sn, REPLACED);
  };
  void outcome.then(noteHeld, noteHeld);
}

/** The sections with the settings that presets hold. */
const REPLACED = [DeviceStoreKey.screenList, DeviceStoreKey.interfaceList];

const listLoads = (sn: string, untilMs: number) =>
  [...(underWay.get(sn) ?? [])].filter(({ replacesFromMs = Infinity }) => replacesFromMs <= untilMs);

/** Whether a preset is being loaded on a device, also while it does not replace anything yet. */
export const isLoadingPreset = (sn: string) => listLoads(sn, Number.MAX_VALUE).length > 0;

/** Waits until the presets are loaded that replace settings on these devices now. Gives nothing where none does. */
export function untilLoaded(snList: readonly string[]): Promise<unknown> | undefined {
  const loads = snList.flatMap((sn) => listLoads(sn, performance.now()));
  return loads.length > 0 ? Promise.allSettled(loads.map(({ settled }) => settled)) : undefined;
}

/**
 * Gives the first request that may carry what is drawn and this device has not answered yet. Gives nothing when nothing is
 * under way there.
 */
export function findUnanswered(sn: string): number | undefined {
  const own = [...(underWay.get(sn) ?? [])].map(({ from }) => from);
  return own.length > 0 ? Math.min(...own) : undefined;
}

/** Waits until nothing is under way on these devices. */
export async function untilAnswered(snList: readonly string[]): Promise<void> {
  const open = snList.flatMap((sn) => [...(underWay.get(sn) ?? [])]);
  if (open.length === 0) return;
  await Promise.allSettled(open.map(({ settled }) => settled));
  await untilAnswered(snList);
}
