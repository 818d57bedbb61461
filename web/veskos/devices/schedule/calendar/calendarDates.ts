import dayjs from 'dayjs';
import utc from 'dayjs/plugin/utc';
import { DAY_MS } from '../../../api/contract/led/planTimes';
import type { MessageId } from '../../../foundation/messages/lookup';

// The arithmetic of dates for the calendar. It shows the time of a device, which stands in the UTC fields of its dates.
// There every day has 24 hours, and no time zones are needed, which is also much faster.

dayjs.extend(utc);

const WEEKDAYS = ['sunday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday'] as const;
const DAYS_SHOWN = 42;

export const weekdayTextId = (date: Date): MessageId => `calendar-week-${WEEKDAYS[date.getUTCDay()] ?? 'sunday'}`;

export const formatDate = (date: Date, format: string) => dayjs.utc(date).format(format);

export const startOf = (date: Date, unit: 'week' | 'month'): Date =>
  unit === 'month'
    ? new Date(Date.UTC(date.getUTCFullYear(), date.getUTCMonth()))
    : new Date((Math.floor(date.getTime() / DAY_MS) - date.getUTCDay()) * DAY_MS);

/** Gives the date so many days, weeks or months later. A month without that day gives its last one. */
export const add = (date: Date, count: number, unit: 'day' | 'week' | 'month'): Date =>
  dayjs.utc(date).add(count, unit).toDate();

const listDays = (first: Date, count: number) => Array.from({ length: count }, (_, index) => add(first, index, 'day'));

export const getWeekDays = (date: Date): Date[] => listDays(startOf(date, 'week'), 7);

/** Gives the six weeks from the Sunday on or before the first of the month, whatever the month and the language. */
export const getMonthVisibleDays = (date: Date): Date[] =>
  listDays(startOf(startOf(date, 'month'), 'week'), DAYS_SHOWN);
