// @vitest-environment happy-dom
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import {
  BrightnessAdjustMode,
  PlanChangeOrigin,
  PlanFailureReason,
  PlanStrategyKind,
  RelayChannelAction,
  RelayStrategyKind,
} from '../../foundation/enums/schedule';
import { LocaleId } from '../../foundation/messages/localeId';
import type { PlanEntry, RelayStrategy, SchedulePlan } from '../../foundation/types/schedule';
import { setPageLanguage } from '../../foundation/ui/PageLanguage';
import { addRow, spreadRows } from './brightnessRows';
import { add, formatDate, getMonthVisibleDays } from './calendar/calendarDates';
import { listPlanEvents, PLAN_FILTER_DEFAULT, passesFilter } from './calendar/planEvents';
import { listRelayLines } from './log/chartSeries';
import { toLogRows } from './log/planLogRows';
import { PlanScope, splitPlan, takeDays, toEdited } from './planChanges';
import {
  checkPlanDuplicates,
  findDuplicatePlans,
  findRangeFlaw,
  getPlanLabel,
  validatePlanTimeRange,
} from './planRules';
import { createTicks } from './sensorTicks';

const base = { sn: 'A', screenId: 1, startDate: '2030-01-01' };

const dimmer = (startTime: string, endTime: string, others: Partial<PlanEntry> = {}): PlanEntry => ({
  ...base,
  type: PlanStrategyKind.brightness,
  brightnessStrategy: { adjustMode: BrightnessAdjustMode.specifiedLight, startTime, endTime, brightness: 50 },
  ...others,
});
const relay = (channelIndex: number, strategy: Partial<RelayStrategy> = {}): PlanEntry => ({
  ...base,
  type: PlanStrategyKind.replay,
  relayStrategy: {
    multiCardId: 1,
    channelIndex,
    controlMode: RelayStrategyKind.time,
    timeConfigs: [{ enableTime: '08:00:00', disEnableTime: '18:00:00' }],
    ...strategy,
  },
});
const inPart = (plan: PlanEntry, subScreenId: number): PlanEntry =>
  plan.brightnessStrategy ? { ...plan, brightnessStrategy: { ...plan.brightnessStrategy, subScreenId } } : plan;

test.each<[string, PlanEntry, PlanEntry, boolean]>([
  ['overlap', dimmer('08:00:00', '10:00:00'), dimmer('09:59:59', '11:00:00'), true],
  ['only touch', dimmer('08:00:00', '10:00:00'), dimmer('10:00:00', '11:00:00'), false],
  [
    'have no common day',
    dimmer('08:00:00', '10:00:00'),
    dimmer('08:00:00', '10:00:00', { startDate: '2030-01-02' }),
    false,
  ],
  ['are about other parts', dimmer('08:00:00', '10:00:00'), inPart(dimmer('08:00:00', '10:00:00'), 3), false],
  ['are about other devices', dimmer('08:00:00', '10:00:00'), dimmer('08:00:00', '10:00:00', { sn: 'B' }), false],
  ['switch one channel', relay(0), relay(0, { controlMode: RelayStrategyKind.humidity }), true],
  ['switch two channels', relay(0), relay(1), false],
  ['are of two kinds', dimmer('08:00:00', '10:00:00'), relay(0), false],
])('two plans that %s', (_, a, b, isDuplicate) => {
  expect(findDuplicatePlans([a, b]).isDuplicate).toBe(isDuplicate);
  expect(checkPlanDuplicates([a], [b]).isDuplicate).toBe(isDuplicate);
});

test('an edited plan does not clash with itself', () => {
  const plan = dimmer('08:00:00', '10:00:00', { id: 4 });
  expect(checkPlanDuplicates([plan], [plan]).isDuplicate).toBe(false);
  expect(checkPlanDuplicates([plan], [{ ...plan, id: 5 }]).isDuplicate).toBe(true);
});

test('a plan is called by its kind', () => {
  const unknownMode = { ...dimmer('08:00:00', '10:00:00') };
  const strategy = { adjustMode: 9, startTime: '', endTime: '' } as unknown as PlanEntry['brightnessStrategy'];
  expect(
    [relay(0), unknownMode, { ...unknownMode, brightnessStrategy: strategy }, { type: 7 as PlanStrategyKind }].map(
      getPlanLabel,
    ),
  ).toEqual(['Relay Strategy: Channel 1', 'Specified Brightness', 'Brightness Strategy', 'Unknown Strategy']);
});

test.each([
  [undefined, 'Time cannot be empty.'],
  [['08:00:00', ''], 'Time cannot be empty.'],
  [['08:00:00', '08:00:00'], 'The off time must be later than the on time.'],
  [['08:00:00', '08:00:01'], undefined],
])('the time range %o', async (range, reason) => {
  expect(await validatePlanTimeRange(range).catch(({ message }: Error) => message)).toBe(reason);
});

const { on, off } = RelayChannelAction;
test.each([
  [[[0, 0]], 'The max temperature value must be greater than the min one.'],
  [[[0, 4]], 'The temperature difference in the strategy cannot be less than 5℃.'],
  [
    [
      [0, 30],
      [20, 34],
    ],
    'The temperature difference of the strategy cannot be less than 5℃',
  ],
  [
    [
      [0, 30],
      [30, 35],
    ],
    undefined,
  ],
  [
    [
      [30, 60],
      [0, 30],
    ],
    undefined,
  ],
  [
    [
      [30, 60],
      [0, 20],
      [16, 34],
    ],
    undefined,
  ],
  [
    [
      [30, 60],
      [0, 27],
      [10, 40],
    ],
    'The temperature difference of the strategy cannot be less than 5℃',
  ],
])('the temperature ranges %o', (ranges, flaw) => {
  expect(findRangeFlaw(ranges.map(([min = 0, max = 0], at) => ({ min, max, action: at ? on : off })))).toBe(flaw);
});

test('a batch has one row more than segments, and its light always rises', () => {
  const wish = { segments: 4, lux: { lower: 20, upper: 12_000 }, brightness: { lower: 10, upper: 100 } };
  expect(spreadRows(wish)).toEqual([
    { lux: 20, brightness: 10 },
    { lux: 3015, brightness: 32.5 },
    { lux: 6010, brightness: 55 },
    { lux: 9005, brightness: 77.5 },
    { lux: 12_000, brightness: 100 },
  ]);
  expect(spreadRows({ ...wish, lux: { lower: 20, upper: 23 } })).toBeUndefined();
  expect(spreadRows({ ...wish, lux: { lower: 20, upper: 24 } })?.map(({ lux }) => lux)).toEqual([20, 21, 22, 23, 24]);
});

test('no row is added beyond the brightest light or the longest table', () => {
  const full = Array.from({ length: 30 }, (_, lux) => ({ lux, brightness: 1 }));
  expect(addRow(full)).toBe(full);
  const bright = [{ lux: 65_534, brightness: 1 }];
  expect(addRow(bright)).toBe(bright);
  expect(addRow([{ lux: 65_500, brightness: 1 }]).at(-1)?.lux).toBe(65_534);
});

const daily = { ...dimmer('08:00:00', '10:00:00'), id: 4, repeat: { everyDays: 1 } } as SchedulePlan;

test('one day is taken from a plan, or all from one day on, and what is new is sent beside it', () => {
  const { id: _, repeat: __, ...single } = daily;
  const edited = [{ ...single, startDate: '2030-01-05' }];
  expect(toEdited(daily, '2030-01-05', PlanScope.this)).toEqual(edited[0]);
  expect(splitPlan(daily, '2030-01-05', PlanScope.this, edited)).toEqual([
    { ...daily, repeat: { everyDays: 1, exceptDates: ['2030-01-05'] } },
    ...edited,
  ]);
  expect(splitPlan(daily, '2030-01-05', PlanScope.future, edited)[0]).toEqual({
    ...daily,
    repeat: { everyDays: 1, endDate: '2030-01-04' },
  });
  expect(splitPlan(daily, '2030-01-05', PlanScope.all, edited)).toEqual([{ ...edited[0], id: 4 }]);
});

test('a plan that would have no day left is replaced or deleted', () => {
  const lastDay = { ...daily, repeat: { everyDays: 1, endDate: '2030-01-02', exceptDates: ['2030-01-01'] } };
  expect(takeDays(lastDay, '2030-01-02', PlanScope.this)).toBeUndefined();
  expect(takeDays(daily, daily.startDate, PlanScope.future)).toBeUndefined();
});

test.each([
  ['2026-02-14', '2026-02-01', '2026-03-14'],
  ['2030-01-31', '2029-12-30', '2030-02-09'],
])('the month of %s shows six weeks from a Sunday on', (date, first, last) => {
  const days = getMonthVisibleDays(new Date(date)).map((day) => formatDate(day, 'YYYY-MM-DD'));
  expect([days.length, days[0], days.at(-1)]).toEqual([42, first, last]);
});

test('the month after the last of January is February', () => {
  expect(formatDate(add(new Date('2030-01-31T08:00:00Z'), 1, 'month'), 'YYYY-MM-DD HH:mm')).toBe('2030-02-28 08:00');
});

test('the calendar shows the times of the plans and the channels that are ticked', () => {
  const events = listPlanEvents([daily], [new Date('2029-12-31'), new Date('2030-01-03')]);
  expect(events.map(({ start, end }) => `${formatDate(start, 'DD HH:mm')} ${formatDate(end, 'HH:mm')}`)).toEqual([
    '03 08:00 10:00',
  ]);
  const some = { checked: false, indeterminate: true, channelKeys: [{ sn: 'A', multiCardId: 1, index: 0 }] };
  const plans = [daily, { ...relay(0), id: 1 }, { ...relay(1), id: 2 }];
  const filter = { ...PLAN_FILTER_DEFAULT, relay: some };
  expect(plans.filter((plan) => passesFilter(plan, filter)).map(({ id }) => id)).toEqual([4, 1]);
});

const switched = (multiCardId: number, channelAction: RelayChannelAction) => ({
  timeMs: 1000 * multiCardId,
  origin: PlanChangeOrigin.device,
  result: PlanFailureReason.success,
  plan: { ...relay(0, { multiCardId }), id: multiCardId },
  channelAction,
});

test('channels with the same number have curves of their own', () => {
  const rows = toLogRows([{ sn: 'A', name: 'A', ip: '', zone: 'UTC', records: [switched(1, on), switched(2, off)] }]);
  expect(listRelayLines(rows).lines.map(({ values }) => values)).toEqual([
    [1.7, undefined],
    [undefined, 1],
  ]);
});

test('in the hour that comes twice in autumn, the records stand in the order of what happened', () => {
  const records = ['00:50', '01:10'].map((time) => ({ ...switched(1, on), timeMs: Date.parse(`2030-10-27T${time}Z`) }));
  const rows = toLogRows([{ sn: 'A', name: 'A', ip: '', zone: 'Europe/Berlin', records }]);
  expect(rows.map(({ timeText }) => timeText)).toEqual(['2030-10-27 02:10:00', '2030-10-27 02:50:00']);
});

test('of two records within a second, a curve shows the later one', () => {
  const records = [on, off].map((action, index) => ({ ...switched(1, action), timeMs: 5000 + index }));
  const rows = toLogRows([{ sn: 'A', name: 'A', ip: '', zone: 'UTC', records }]);
  expect(listRelayLines(rows).lines.map(({ values }) => values)).toEqual([[1]]);
});

beforeAll(() => setPageLanguage(LocaleId.enUS));
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('the sensors have one timer, which a new start replaces', () => {
  const tell = vi.fn();
  const take = createTicks(tell);
  take({ type: 'START', interval: 1000 });
  take({ type: 'START', interval: 5000 });
  vi.advanceTimersByTime(9999);
  expect(tell.mock.calls).toEqual([[{ type: 'TICK' }]]);
  take({ type: 'STOP' });
  vi.advanceTimersByTime(9999);
  take({ type: 'START' });
  vi.advanceTimersByTime(479_999);
  expect(tell).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(1);
  expect(tell).toHaveBeenCalledTimes(2);
});
