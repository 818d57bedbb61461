import { createQueue } from '../../../../common/createQueue';
import { toast } from '../../../../kit/toast/toast';
import { repeatChange } from '../../../api/changes/repeatChange';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { type ChangeReply, type Failure, isSuccess } from '../../../api/client/serviceReply';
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

/** Sends one change at a time. A time that is set right after the date belongs to the new date. */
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

interface WallTime {
  date: string;
  time: string;
}

/**
 * Changes the date, the time or the zone. That is shown at once. Only a new reading tells what the clock really shows
 * then.
 */
export async function setConsoleClock({
  timeZone,
  ...part
}: Partial<WallTime & Pick<ConsoleDateTime, 'timeZone'>>): Promise<void> {
  const [madeAtMs, nowMs] = [performance.now(), Date.now()];
  /** Gives the moment that the clock shows after the change. */
  const toChanged = (timestamp: number, zone: string) =>
    timeZone ? timestamp : fromWallTime({ ...toWallTime(timestamp, zone), ...part }, zone);
  const clock = consoleClockAtom.get();
  if (clock) {
    const aheadMs = toChanged(nowMs + clock.aheadMs, clock.timeZone) - nowMs;
    consoleClockAtom.set({ ...clock, timeZone: timeZone ?? clock.timeZone, aheadMs });
  }
  const send = async (): Promise<ChangeReply> => {
    if (timeZone) return putVideoStationSystemDatetime({ timeZone });
    // No report tells of what another console has set, so the rest of the time is read before each try.
    const now = await getVideoStationSystemDatetime();
    if (!isSuccess(now)) return now;
    // The clock goes on while a new time waits. That of this page may be the one that an earlier try has set.
    const waitedMs = part.time ? performance.now() - madeAtMs : 0;
    return putVideoStationSystemDatetime({
      timestamp: toChanged(now.data.timestamp, now.data.timeZone) + Math.round(waitedMs),
    });
  };
  const failure = await inTurn(() => repeatChange(send));
  if (failure) toast.error(describeRefusal(failure));
}

/** Gives what a clock in this zone shows, as "2026-03-29" and "14:05:00". */
export function toWallTime(timestamp: number, zone: string): WallTime {
  const text = toDeviceTime(timestamp, zone).toISOString();
  return { date: text.slice(0, 10), time: text.slice(11, 19) };
}

/**
 * Gives the moment at which a clock in this zone shows that. Where summer time leaves it out, the clock shows an hour
 * more.
 */
export function fromWallTime({ date, time }: WallTime, zone: string): number {
  const wallMs = Date.parse(`${date}T${time}Z`);
  const aheadAt = (timestamp: number) => toDeviceTime(timestamp, zone).getTime() - timestamp;
  const guess = wallMs - aheadAt(wallMs);
  const better = wallMs - aheadAt(guess);
  return Math.max(better, wallMs - aheadAt(better));
}

export const readTimeZones = async (): Promise<string[]> =>
  ((await readConsoleSection('time'))?.list('Timezones.Timezone') ?? []).flatMap((zone) => zone.text('Value') ?? []);
