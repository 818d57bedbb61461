import { PlanStrategyKind, RelayStrategyKind } from '../../../foundation/enums/schedule';
import type { PlanEntry } from '../../../foundation/types/schedule';

// Works out when a plan acts, for the device and the calendar alike. A day is counted from the first of 1970, and a
// time stands in the UTC fields of a date: so the zone of this computer, and its summer time, have no say.

export const DAY_MS = 86_400_000;
const ALL_DAY = { startTime: '00:00:00', endTime: '23:59:59' };
/** After how many days every month begins on the same weekday again. */
const CALENDAR_CYCLE_DAYS = 146_097;

const NUMERIC = 'numeric';
const ZONE_FORMAT = {
  year: NUMERIC,
  month: NUMERIC,
  day: NUMERIC,
  hour: NUMERIC,
  minute: NUMERIC,
  second: NUMERIC,
  hourCycle: 'h23',
} as const;
/** The formats by zone. They are kept, because making one takes longer than using it. @owner page */
const zoneFormats = new Map<string, Intl.DateTimeFormat>();

export interface PlanTimeRange {
  startTime: string;
  endTime: string;
}

export const toDay = (date: string) => Math.floor(Date.parse(`${date}T00:00:00Z`) / DAY_MS);
export const toDate = (day: number) => new Date(day * DAY_MS).toISOString().slice(0, 10);
export const toSeconds = (time: string) => {
  const [hours = 0, minutes = 0, seconds = 0] = time.split(':').map(Number);
  return hours * 3600 + minutes * 60 + seconds;
};
/** The last second of a day. A plan that ends then lasts until midnight. */
export const LAST_SECOND = toSeconds(ALL_DAY.endTime);

/** Gives what the clock of a device shows. A zone that this computer does not know counts as UTC. */
export function toDeviceTime(timestamp: number, zone: string): Date {
  const parts = new Map(
    getZoneFormat(zone)
      .formatToParts(timestamp)
      .map(({ type, value }) => [type, Number(value)]),
  );
  const read = (type: Intl.DateTimeFormatPartTypes) => parts.get(type) ?? 0;
  return new Date(Date.UTC(read('year'), read('month') - 1, read('day'), read('hour'), read('minute'), read('second')));
}

function getZoneFormat(zone: string): Intl.DateTimeFormat {
  let format = zoneFormats.get(zone);
  if (!format) {
    try {
      format = new Intl.DateTimeFormat('en', { ...ZONE_FORMAT, timeZone: zone || 'UTC' });
    } catch {
      format = new Intl.DateTimeFormat('en', { ...ZONE_FORMAT, timeZone: 'UTC' });
    }
    zoneFormats.set(zone, format);
  }
  return format;
}

/** Gives the parts of a day in which the plan acts. */
export function getPlanTimeRanges({ type, brightnessStrategy, relayStrategy }: Partial<PlanEntry>): PlanTimeRange[] {
  if (type === PlanStrategyKind.brightness && brightnessStrategy) {
    const { startTime, endTime } = brightnessStrategy;
    return [{ startTime, endTime }];
  }
  if (type === PlanStrategyKind.replay && relayStrategy?.controlMode === RelayStrategyKind.time) {
    return relayStrategy.timeConfigs.map(({ enableTime, disEnableTime }) => ({
      startTime: enableTime,
      endTime: disEnableTime,
    }));
  }
  return [{ ...ALL_DAY }];
}

export type PlanDays = Pick<PlanEntry, 'startDate' | 'repeat'>;

export const actsOn = (plan: PlanDays, day: number) => toDayTest(plan)(day);

/** Makes the function that tells whether a plan acts on a day. A calendar asks it about thousands of days. */
export function toDayTest({ startDate, repeat }: PlanDays): (day: number) => boolean {
  const first = toDay(startDate);
  if (!repeat) return (day) => day === first;
  const { everyDays, weekdays, monthDays } = repeat;
  const last = repeat.endDate ? toDay(repeat.endDate) : Number.POSITIVE_INFINITY;
  const excepted = new Set(repeat.exceptDates?.map(toDay));
  const isInRhythm = (day: number) => {
    if (everyDays) return (day - first) % everyDays === 0;
    if (weekdays?.length) return weekdays.includes(new Date(day * DAY_MS).getUTCDay());
    if (monthDays?.length) return monthDays.includes(new Date(day * DAY_MS).getUTCDate());
    return day === first;
  };
  return (day) => first <= day && day <= last && isInRhythm(day) && !excepted.has(day);
}

/** Finds the first day, from this one on, on which all of the plans act. */
export function findCommonDay(plans: readonly PlanDays[], from = 0): number | undefined {
  const start = Math.max(from, ...plans.map(({ startDate }) => toDay(startDate)));
  const ends = plans.map(({ startDate, repeat }) => {
    if (!repeat) return toDay(startDate);
    return repeat.endDate ? toDay(repeat.endDate) : Number.POSITIVE_INFINITY;
  });
  const last = Math.min(start + CALENDAR_CYCLE_DAYS, ...ends);
  // The longest step that misses no day of any plan.
  const { step, origin } = plans.reduce(
    (longest, { startDate, repeat }) =>
      (repeat?.everyDays ?? 1) > longest.step ? { step: repeat?.everyDays ?? 1, origin: toDay(startDate) } : longest,
    { step: 1, origin: start },
  );
  const tests = plans.map(toDayTest);
  for (let day = origin + Math.ceil((start - origin) / step) * step; day <= last; day += step) {
    if (tests.every((isActing) => isActing(day))) return day;
  }
  return undefined;
}
