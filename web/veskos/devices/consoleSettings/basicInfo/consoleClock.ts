import { createQueue } from '../../../../common/createQueue';
import { toast } from '../../../../kit/toast/toast';
import { repeatChange } from '../../../api/changes/repeatChange';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { type Failure, isSuccess } from '../../../api/client/serviceReply';
import { toDeviceTime } from '../../../api/contract/led/planTimes';
import { getVideoStationSystemDatetime, putVideoStationSystemDatetime } from '../../../api/endpoints/videoStation';
import { readConsoleSection } from '../../../device/utils/xml/XmlUtils';
import { createAtom } from '../../../foundation/stores/atom';
import type { ConsoleDateTime } from '../../../foundation/types/consoleSettings';

/** The difference between the clock of the console and that of the page. @owner page */
export const consoleClockAtom = createAtom<(Omit<ConsoleDateTime, 'timestamp'> & { aheadMs: number }) | undefined>(
  'console-clock',
  undefined,
);

/** Sends one change at a time. A date that arrived after the time that was set next would take that back. */
const inTurn = createQueue();

export async function readConsoleClock(): Promise<Failure | undefined> {
  const before = consoleClockAtom.get();
  await inTurn(async () => undefined);
  const reply = await getVideoStationSystemDatetime();
  if (!isSuccess(reply)) return reply;
  // What was set meanwhile is newer than the answer, and is followed by a reading of its own.
  if (consoleClockAtom.get() !== before) return undefined;
  const { timestamp, ...clock } = reply.data;
  consoleClockAtom.set({ ...clock, aheadMs: timestamp - Date.now() });
  return undefined;
}

/**
 * Changes the time or the zone. That is shown at once, because the next change builds on it: a time that is set right
 * after the date belongs to the new date. Only a new reading tells what the clock really shows then.
 */
export async function setConsoleClock(change: Partial<Pick<ConsoleDateTime, 'timestamp' | 'timeZone'>>): Promise<void> {
  const clock = consoleClockAtom.get();
  if (clock) {
    const { timestamp = Date.now() + clock.aheadMs, timeZone = clock.timeZone } = change;
    consoleClockAtom.set({ ...clock, timeZone, aheadMs: timestamp - Date.now() });
  }
  const madeAtMs = Date.now();
  const { timestamp: wanted } = change;
  // The clock goes on while the change waits.
  const send = () =>
    putVideoStationSystemDatetime(
      wanted === undefined ? change : { ...change, timestamp: wanted + Date.now() - madeAtMs },
    );
  const failure = await inTurn(() => repeatChange(send));
  if (failure) toast.error(describeRefusal(failure));
}

/** Gives what a clock in this zone shows, as "2026-03-29" and "14:05:00". */
export function toWallTime(timestamp: number, zone: string): { date: string; time: string } {
  const text = toDeviceTime(timestamp, zone).toISOString();
  return { date: text.slice(0, 10), time: text.slice(11, 19) };
}

/**
 * Gives the moment at which a clock in this zone shows that. Where summer time leaves it out, the clock shows an hour
 * more.
 */
export function fromWallTime({ date, time }: { date: string; time: string }, zone: string): number {
  const wallMs = Date.parse(`${date}T${time}Z`);
  const aheadAt = (timestamp: number) => toDeviceTime(timestamp, zone).getTime() - timestamp;
  const guess = wallMs - aheadAt(wallMs);
  const better = wallMs - aheadAt(guess);
  return Math.max(better, wallMs - aheadAt(better));
}

export const readTimeZones = async (): Promise<string[]> =>
  ((await readConsoleSection('time'))?.list('Timezones.Timezone') ?? []).flatMap((zone) => zone.text('Value') ?? []);
