import type { Dayjs } from 'dayjs';
import { DAY_MS, findCommonDay, getPlanTimeRanges, toSeconds } from '../../api/contract/led/planTimes';
import { BrightnessAdjustMode, PlanStrategyKind } from '../../foundation/enums/schedule';
import { formatMessage } from '../../foundation/messages/lookup';
import type { PlanEntry, RelayRange } from '../../foundation/types/schedule';

/** The limits for the rows of a brightness table. A batch of segments has one row more than segments. */
export const PLAN_ROW_LIMITS = {
  TOTAL_MIN: 1,
  TOTAL_MAX: 30,
  BATCH_ADD_MIN: 1,
  BATCH_ADD_MAX: 29,
  BATCH_ADD_DEFAULT: 10,
};
export const LUX_VALUE_LIMITS = {
  MIN: 0,
  MAX: 65_534,
  STEP: 1,
  BATCH_ADD_LOWER_DEFAULT: 20,
  BATCH_ADD_UPPER_DEFAULT: 12_000,
};
export const BRIGHTNESS_PERCENT_LIMITS = {
  MIN: 0,
  MAX: 100,
  STEP: 0.1,
  BATCH_ADD_LOWER_DEFAULT: 10,
  BATCH_ADD_UPPER_DEFAULT: 100,
};
export const REPEAT_DAYS_LIMITS = { MIN: 1, MAX: 255, STEP: 1 };
/** The limits in degrees Celsius. `HUMIDITY_LIMITS` are in per cent. */
export const TEMPERATURE_LIMITS = { MIN: -40, MAX: 85 };
export const HUMIDITY_LIMITS = { MIN: 0, MAX: 100 };
/** The smallest range of temperature or humidity. It keeps a relay from going on and off with every small change. */
export const SMALLEST_RANGE = 5;

export interface DuplicateCheckResult {
  isDuplicate: boolean;
  duplicateStrategies: PlanEntry[];
}

const UNIQUE: DuplicateCheckResult = { isDuplicate: false, duplicateStrategies: [] };

export function getPlanLabel({ type, brightnessStrategy, relayStrategy }: Partial<PlanEntry>): string {
  if (type === PlanStrategyKind.brightness) {
    const { specifiedLight, lightProbe } = BrightnessAdjustMode;
    const mode = brightnessStrategy?.adjustMode;
    if (mode === specifiedLight) return formatMessage({ id: 'plan-strategy-brightness-specify' });
    return formatMessage({ id: mode === lightProbe ? 'plan-strategy-brightness-probe' : 'plan-strategy-brightness' });
  }
  if (type === PlanStrategyKind.replay) {
    return formatMessage({ id: 'plan-strategy-relay' }, { channelIndex: (relayStrategy?.channelIndex ?? 0) + 1 });
  }
  return formatMessage({ id: 'plan-strategy-unknown' });
}

/** Looks for plans that clash with each other. */
export function findDuplicatePlans(plans: readonly PlanEntry[]): DuplicateCheckResult {
  for (const [at, plan] of plans.entries()) {
    const found = findClashes(plan, plans.slice(at + 1));
    if (found.isDuplicate) return found;
  }
  return UNIQUE;
}

/** Finds the next day on which a plan begins or goes on, by the clock of its device. */
export function findNextDay(plan: PlanEntry, now: Date): number | undefined {
  const today = Math.floor(now.getTime() / DAY_MS);
  const second = (now.getTime() % DAY_MS) / 1000;
  const isOverToday = getPlanTimeRanges(plan).every(({ endTime }) => toSeconds(endTime) <= second);
  return findCommonDay([plan], isOverToday ? today + 1 : today);
}

/**
 * Looks for clashes of plans that are about to be saved, among themselves and with those that are there already. Days
 * before `firstDay` do not count.
 */
export function checkPlanDuplicates(
  newPlans: readonly PlanEntry[],
  existing: readonly PlanEntry[],
  firstDay?: number,
): DuplicateCheckResult {
  const among = newPlans.length > 1 ? findDuplicatePlans(newPlans) : UNIQUE;
  if (among.isDuplicate) return among;
  for (const plan of newPlans) {
    const found = findClashes(plan, existing, firstDay);
    if (found.isDuplicate) return found;
  }
  return UNIQUE;
}

function findClashes(plan: PlanEntry, others: readonly PlanEntry[], firstDay?: number): DuplicateCheckResult {
  const isSameTarget =
    plan.type === PlanStrategyKind.brightness
      ? dimsSamePart
      : plan.type === PlanStrategyKind.replay
        ? switchesSameChannel
        : () => false;
  const duplicateStrategies = others.filter(
    (other) =>
      other.type === plan.type &&
      !(plan.id !== undefined && plan.id === other.id && plan.sn === other.sn) &&
      isSameTarget(plan, other) &&
      overlaps(plan, other) &&
      findCommonDay([plan, other], firstDay) !== undefined,
  );
  return duplicateStrategies.length > 0 ? { isDuplicate: true, duplicateStrategies } : UNIQUE;
}

const dimsSamePart = (a: PlanEntry, b: PlanEntry) =>
  a.sn === b.sn && a.screenId === b.screenId && a.brightnessStrategy?.subScreenId === b.brightnessStrategy?.subScreenId;

const switchesSameChannel = (a: PlanEntry, b: PlanEntry) =>
  a.sn === b.sn &&
  a.relayStrategy?.multiCardId === b.relayStrategy?.multiCardId &&
  a.relayStrategy?.channelIndex === b.relayStrategy?.channelIndex;

/** Ranges that only touch do not overlap. */
const overlaps = (a: PlanEntry, b: PlanEntry) =>
  getPlanTimeRanges(a).some((one) =>
    getPlanTimeRanges(b).some(
      (other) =>
        toSeconds(one.startTime) < toSeconds(other.endTime) && toSeconds(other.startTime) < toSeconds(one.endTime),
    ),
  );

export const describeDuplicate = ([first]: readonly PlanEntry[]): string =>
  first?.relayStrategy
    ? formatMessage({ id: 'plan-strategy-relay-duplicate' }, { channel: first.relayStrategy.channelIndex + 1 })
    : formatMessage({ id: 'plan-strategy-brightness-duplicate' });

type TimeValue = string | Dayjs | null | undefined;

/** Makes the rules for the fields of a range of times. They reject with what the operator is told. */
export async function validatePlanTimeRange(range: readonly TimeValue[] | null | undefined): Promise<void> {
  const [start, end] = (range ?? []).map((time) =>
    typeof time === 'string' || !time ? time : time.format('HH:mm:ss'),
  );
  if (!start || !end) {
    throw new Error(formatMessage({ id: 'common-input-required' }, { item: formatMessage({ id: 'panel-time' }) }));
  }
  if (toSeconds(start) >= toSeconds(end)) throw new Error(formatMessage({ id: 'plan-time-end-before-start-error' }));
}

/**
 * Finds what is wrong with the ranges, in whatever order they stand. The first that holds a value decides, so of each
 * range only what lies outside those before it counts.
 */
export function findRangeFlaw(ranges: readonly RelayRange[], isHumidity = false): string | undefined {
  for (const [at, { min, max }] of ranges.entries()) {
    if (max <= min) {
      return formatMessage({ id: isHumidity ? 'humidity-range-invalid-error' : 'temperature-range-invalid-error' });
    }
    if (max - min < SMALLEST_RANGE) {
      return formatMessage({ id: isHumidity ? 'humidity-strategy-tip' : 'temperature-strategy-tip' });
    }
    if (findLongestRest({ min, max }, ranges.slice(0, at)) < SMALLEST_RANGE) {
      return formatMessage({ id: isHumidity ? 'humidity-strategy-tip' : 'temperature-strategy-duplicate' });
    }
  }
  return undefined;
}

/** Measures the longest stretch of a range that no earlier one holds. */
function findLongestRest({ min, max }: Pick<RelayRange, 'min' | 'max'>, earlier: readonly RelayRange[]): number {
  let [longest, from] = [0, min];
  for (const one of earlier.toSorted((a, b) => a.min - b.min)) {
    longest = Math.max(longest, Math.min(one.min, max) - from);
    from = Math.max(from, one.max);
  }
  return Math.max(longest, max - from);
}
