import dayjs from 'dayjs';
import utc from 'dayjs/plugin/utc';
import { DateLocalizer } from 'react-big-calendar';
import { DAY_MS } from '../../../api/contract/led/planTimes';
import type { MessageId } from '../../../foundation/messages/lookup';

// The arithmetic of dates for the calendar. It shows the time of a device, which stands in the UTC fields of its dates.
// There every day has 24 hours, and no time zones are needed, which is also much faster.

dayjs.extend(utc);

const WEEKDAYS = ['sunday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday'] as const;
const DAYS_SHOWN = 42;
const MINUTE_MS = 60_000;

type Unit = string | undefined;

const UNIT_MS: Record<string, number> = {
  minutes: MINUTE_MS,
  minute: MINUTE_MS,
  hours: 60 * MINUTE_MS,
  hour: 60 * MINUTE_MS,
  day: DAY_MS,
  date: DAY_MS,
  week: 7 * DAY_MS,
};

export const weekdayTextId = (date: Date): MessageId => `calendar-week-${WEEKDAYS[date.getUTCDay()] ?? 'sunday'}`;

export const formatDate = (date: Date, format: string) => dayjs.utc(date).format(format);

/** Gives the six weeks from the Sunday on or before the first of the month, whatever the month and the language. */
export function getMonthVisibleDays(date: Date): Date[] {
  const first = Date.UTC(date.getUTCFullYear(), date.getUTCMonth());
  const sunday = first - new Date(first).getUTCDay() * DAY_MS;
  return Array.from({ length: DAYS_SHOWN }, (_, index) => new Date(sunday + index * DAY_MS));
}

export function startOf(date: Date, unit: Unit): Date {
  const year = date.getUTCFullYear();
  if (unit === 'year') return new Date(Date.UTC(year, 0));
  if (unit === 'month') return new Date(Date.UTC(year, date.getUTCMonth()));
  if (unit === 'week') return new Date(floor(date, DAY_MS) - date.getUTCDay() * DAY_MS);
  return new Date(floor(date, UNIT_MS[unit ?? ''] ?? 1));
}

export function add(date: Date, count: number, unit: Unit): Date {
  const size = UNIT_MS[unit ?? ''];
  if (size) return new Date(date.getTime() + count * size);
  const months = unit === 'year' ? 12 * count : count;
  const first = Date.UTC(date.getUTCFullYear(), date.getUTCMonth() + months);
  const lastDay = new Date(Date.UTC(date.getUTCFullYear(), date.getUTCMonth() + months + 1, 0)).getUTCDate();
  return new Date(first + (Math.min(date.getUTCDate(), lastDay) - 1) * DAY_MS + (date.getTime() % DAY_MS));
}

const floor = (date: Date, size: number) => Math.floor(date.getTime() / size) * size;
const endOf = (date: Date, unit: Unit) => new Date(add(startOf(date, unit), 1, unit).getTime() - 1);
const at = (date: Date, unit?: Unit) => (unit ? startOf(date, unit).getTime() : date.getTime());
const diff = (a: Date, b: Date, unit: Unit) => Math.abs(at(a, unit) - at(b, unit)) / (UNIT_MS[unit ?? ''] ?? 1);
const minutesOfDay = (date: Date) => Math.floor((date.getTime() % DAY_MS) / MINUTE_MS);

function range(start: Date, end: Date, unit: Unit = 'day'): Date[] {
  const dates: Date[] = [];
  for (let date = start; date <= end; date = add(date, 1, unit)) dates.push(date);
  return dates;
}

interface Span {
  start: Date;
  end: Date;
  allDay?: boolean;
}

const CLOCK = 'HH:mm';
const clockRange = ({ start, end }: Span) => `${formatDate(start, CLOCK)} – ${formatDate(end, CLOCK)}`;

const RULES = {
  formats: {
    dateFormat: 'DD',
    dayFormat: 'DD',
    weekdayFormat: 'ddd',
    timeGutterFormat: CLOCK,
    monthHeaderFormat: 'YYYY-MM',
    dayHeaderFormat: 'YYYY-MM-DD',
    dayRangeHeaderFormat: ({ start, end }: Span) => `${formatDate(start, 'YYYY-MM-DD')} – ${formatDate(end, 'MM-DD')}`,
    selectRangeFormat: clockRange,
    eventTimeRangeFormat: clockRange,
    eventTimeRangeStartFormat: ({ start }: Span) => `${formatDate(start, CLOCK)} –`,
    eventTimeRangeEndFormat: ({ end }: Span) => `– ${formatDate(end, CLOCK)}`,
  },
  format: (date: Date, format: string) => formatDate(date, format),
  firstOfWeek: () => 0,
  firstVisibleDay: (date: Date) => getMonthVisibleDays(date)[0],
  lastVisibleDay: (date: Date) => getMonthVisibleDays(date).at(-1),
  visibleDays: getMonthVisibleDays,
  // The week view also asks without a date, for a key that it then compares with real ones.
  startOf: (date: Date | undefined, unit: Unit) => (date ? startOf(date, unit) : new Date(0)),
  endOf,
  add,
  range,
  diff,
  lt: (a: Date, b: Date, unit?: Unit) => at(a, unit) < at(b, unit),
  lte: (a: Date, b: Date, unit?: Unit) => at(a, unit) <= at(b, unit),
  gt: (a: Date, b: Date, unit?: Unit) => at(a, unit) > at(b, unit),
  gte: (a: Date, b: Date, unit?: Unit) => at(a, unit) >= at(b, unit),
  eq: (a: Date, b: Date, unit?: Unit) => at(a, unit) === at(b, unit),
  neq: (a: Date, b: Date, unit?: Unit) => at(a, unit) !== at(b, unit),
  inRange: (date: Date, min: Date, max: Date, unit: Unit = 'day') =>
    at(min, unit) <= at(date, unit) && at(date, unit) <= at(max, unit),
  min: (a: Date, b: Date) => (a < b ? a : b),
  max: (a: Date, b: Date) => (a > b ? a : b),
  minutes: (date: Date) => date.getUTCMinutes(),
  merge: (date: Date, time: Date) => new Date(floor(date, DAY_MS) + (time.getTime() % DAY_MS)),
  ceil: (date: Date, unit: Unit) => (at(date, unit) === date.getTime() ? date : add(startOf(date, unit), 1, unit)),
  getSlotDate: (day: Date, minutes: number, offset: number) =>
    new Date(floor(day, DAY_MS) + (minutes + offset) * MINUTE_MS),
  getTimezoneOffset: () => 0,
  getDstOffset: () => 0,
  getTotalMin: (start: Date, end: Date) => Math.round((end.getTime() - start.getTime()) / MINUTE_MS),
  getMinutesFromMidnight: minutesOfDay,
  continuesPrior: (start: Date, first: Date) => at(start, 'day') < at(first, 'day'),
  continuesAfter: (_: Date, end: Date, last: Date) => at(end, 'minutes') > at(last, 'minutes'),
  daySpan: (start: Date, end: Date) => diff(start, end, 'day'),
  sortEvents: ({ evtA: a, evtB: b }: { evtA: Span; evtB: Span }) =>
    at(a.start, 'day') - at(b.start, 'day') ||
    Number(b.allDay ?? false) - Number(a.allDay ?? false) ||
    a.start.getTime() - b.start.getTime() ||
    a.end.getTime() - b.end.getTime(),
  inEventRange: ({ event, range: shown }: { event: Span; range: Span }) =>
    at(event.start, 'day') <= at(shown.end, 'day') && event.end > shown.start,
  isSameDate: (a: Date, b: Date) => at(a, 'day') === at(b, 'day'),
  startAndEndAreDateOnly: (start: Date, end: Date) => start.getTime() % DAY_MS === 0 && end.getTime() % DAY_MS === 0,
};

export const calendarLocalizer = new DateLocalizer(RULES as unknown as ConstructorParameters<typeof DateLocalizer>[0]);
