/*
 * Translates between the plans that a device stores and the flat state of an editor form. A draft
 * starts from full defaults, takes over the values of a stored plan where there is one, is checked
 * for flaws, and becomes one entry for each target. The check has to come before the conversion,
 * which refuses nothing and would, for example, take a missing time of a brightness plan as the
 * whole day. Both build the repetition with the same function, so the days that are checked are
 * the days that are saved.
 */
import { findCommonDay, toDay } from '../../../api/contract/led/planTimes';
import {
  BrightnessAdjustMode,
  PlanStrategyKind,
  RelayChannelAction,
  RelayStrategyKind,
  TemperatureKind,
} from '../../../foundation/enums/schedule';
import { formatMessage } from '../../../foundation/messages/lookup';
import type {
  BrightnessStrategy,
  PlanEntry,
  PlanRepeat,
  RelayRange,
  RelayStrategy,
} from '../../../foundation/types/schedule';
import { findRangeFlaw, validatePlanTimeRange } from '../planRules';

/**
 * A stored repetition has no such field. The kind is read from whichever of its day fields is
 * filled, and a daily one is stored as every 1 day.
 */
export enum RepeatKind {
  never = 'plan-repeat-never',
  daily = 'repeat-daily',
  everyDays = 'repeat-every-days',
  weekly = 'plan-repeat-weekly',
  monthly = 'repeat-monthly',
}

/**
 * Both times are texts like 08:00:00. Their fixed width lets them be compared as plain text. An
 * empty text stands for a time that could not be read.
 */
export type TimePair = readonly [start: string, end: string];

/** A target of plans: a part of the wall that can be dimmed, or a channel of a card. */
export interface PlanTarget {
  key: string;
  label: string;
  sn: string;
  screenId: number;
  subScreenId?: number;
  multiCardId?: number;
  channelIndex?: number;
}

/** The content of the editor. Each chosen target gets a plan of its own. */
export interface PlanDraft {
  type: PlanStrategyKind;
  /**
   * Keys as toTargetKey makes them. The list stays empty for a brightness plan that names no part
   * of the wall, and only a relay plan is refused for that.
   */
  targets: readonly string[];
  adjustMode: BrightnessAdjustMode;
  brightness: number;
  lightSensorId?: number;
  controlMode: RelayStrategyKind;
  /** The times of the plan. Of a brightness plan only the first counts. */
  times: readonly TimePair[];
  temperatureType: TemperatureKind;
  temperatureRanges: readonly RelayRange[];
  humidityRanges: readonly RelayRange[];
  startDate: string;
  repeatKind: RepeatKind;
  everyDays: number;
  weekdays: readonly number[];
  monthDays: readonly number[];
  endDate?: string;
  exceptDates?: readonly string[];
}

/**
 * The time picker knows a plan for the whole day by these exact texts, so a range that ends at
 * 23:59:00 does not count as one.
 */
export const ALL_DAY: TimePair = ['00:00:00', '23:59:59'];

/** A plan, or the part of one that says what it dims or switches. */
interface TargetOfPlan {
  sn: string;
  brightnessStrategy?: Pick<BrightnessStrategy, 'subScreenId'>;
  relayStrategy?: Pick<RelayStrategy, 'multiCardId' | 'channelIndex'>;
}

/**
 * Part 3 on device A gives "A 3", channel 0 of card 2 gives "A 2-0", and a plan for no particular
 * part gives "A " with the space at its end. The log charts also tell their lines apart by this
 * key.
 */
export const toTargetKey = ({ sn, brightnessStrategy: light, relayStrategy: relay }: TargetOfPlan) =>
  relay ? `${sn} ${relay.multiCardId}-${relay.channelIndex}` : `${sn} ${light?.subScreenId ?? ''}`;

/**
 * Fills every field that is not optional, those of the other plan type too, so that toDraft has a
 * fallback for each value that a plan leaves out. The lists are new with each call.
 */
export const newDraft = (startDate: string): PlanDraft => ({
  type: PlanStrategyKind.brightness,
  targets: [],
  adjustMode: BrightnessAdjustMode.specifiedLight,
  brightness: 100,
  controlMode: RelayStrategyKind.time,
  times: [['08:00:00', '18:00:00']],
  temperatureType: TemperatureKind.average,
  temperatureRanges: [{ min: 0, max: 60, action: RelayChannelAction.on }],
  humidityRanges: [{ min: 0, max: 80, action: RelayChannelAction.on }],
  startDate,
  repeatKind: RepeatKind.never,
  everyDays: 2,
  weekdays: [],
  monthDays: [],
});

/**
 * Only the strategy and the repetition that the plan has replace the defaults, so the fields for
 * the other type still hold usable values if the operator switches.
 */
export function toDraft(plan: PlanEntry): PlanDraft {
  const { brightnessStrategy: light, relayStrategy: relay } = plan;
  const blank = newDraft(plan.startDate);
  // The repetition is dropped when it ends on its first day, as that of a split plan may. The editor takes none of that
  // kind.
  const repeat = plan.repeat?.endDate === plan.startDate ? undefined : plan.repeat;
  // The order matters, since later spreads win over the defaults in blank.
  return {
    ...blank,
    type: plan.type,
    targets: relay || light?.subScreenId !== undefined ? [toTargetKey(plan)] : [],
    ...(light && {
      adjustMode: light.adjustMode,
      brightness: light.brightness ?? blank.brightness,
      lightSensorId: light.lightSensorId,
      times: [[light.startTime, light.endTime]],
    }),
    ...(relay && {
      controlMode: relay.controlMode,
      times: relay.timeConfigs.map(({ enableTime, disEnableTime }) => [enableTime, disEnableTime] as const),
      temperatureType: relay.temperatureType ?? blank.temperatureType,
      temperatureRanges: relay.temperatureRanges ?? blank.temperatureRanges,
      humidityRanges: relay.humidityRanges ?? blank.humidityRanges,
    }),
    ...(repeat && {
      repeatKind: readRepeatKind(repeat),
      everyDays: repeat.everyDays ?? blank.everyDays,
      weekdays: repeat.weekdays ?? [],
      monthDays: repeat.monthDays ?? [],
      endDate: repeat.endDate,
      exceptDates: repeat.exceptDates,
    }),
  };
}

/**
 * The first filled field decides: everyDays 1 is daily, 3 is every few days, and an empty weekday
 * list with month days [5] is monthly. A repetition with none of them counts as never.
 */
function readRepeatKind({ everyDays, weekdays, monthDays }: PlanRepeat): RepeatKind {
  if (everyDays) return everyDays === 1 ? RepeatKind.daily : RepeatKind.everyDays;
  if (weekdays?.length) return RepeatKind.weekly;
  return monthDays?.length ? RepeatKind.monthly : RepeatKind.never;
}

/** Finds why the plan cannot be saved as it stands. */
export async function findDraftFlaw(draft: PlanDraft): Promise<string | undefined> {
  const { type, controlMode, targets, repeatKind, startDate, endDate } = draft;
  const isRelay = type === PlanStrategyKind.replay;
  // The conversion makes one entry for each target, so a relay plan without any would save
  // nothing.
  if (isRelay && targets.length === 0) {
    return formatMessage({ id: 'common-input-required' }, { item: formatMessage({ id: 'start-item' }) });
  }
  // Relay plans that follow temperature or humidity skip this, as toRelay stores no times for
  // them.
  if (!isRelay || controlMode === RelayStrategyKind.time) {
    try {
      // The loop would let an empty list pass without a check, so the validator is asked about a
      // missing range instead. It reports a flaw by rejecting, and its message becomes the answer.
      if (draft.times.length === 0) await validatePlanTimeRange(undefined);
      for (const pair of draft.times) await validatePlanTimeRange(pair);
    } catch (error) {
      return (error as Error).message;
    }
  } else {
    const isHumidity = controlMode === RelayStrategyKind.humidity;
    const flaw = findRangeFlaw(isHumidity ? draft.humidityRanges : draft.temperatureRanges, isHumidity);
    if (flaw) return flaw;
  }
  const isRepeated = repeatKind !== RepeatKind.never;
  // An end date that is undefined means no end and passes. An empty text means an unreadable date,
  // which toRepeat would otherwise drop as if no end were wanted.
  if (startDate === '' || (isRepeated && endDate === '')) {
    const item = formatMessage({ id: startDate === '' ? 'create-date' : 'end-with' });
    return formatMessage({ id: 'common-input-required' }, { item });
  }
  // Stays undefined for the kinds that need no chosen days, so that only an empty weekly or
  // monthly list is refused.
  const days =
    repeatKind === RepeatKind.weekly ? draft.weekdays : repeatKind === RepeatKind.monthly ? draft.monthDays : undefined;
  if (days?.length === 0) return formatMessage({ id: 'plan-repeat-days-required' });
  // The end must lie after the start: with a start on 2024-03-01, an end on the same day is
  // refused and one on 2024-03-02 passes.
  if (isRepeated && endDate && toDay(endDate) <= toDay(startDate)) {
    return formatMessage({ id: 'plan-date-end-before-start-error' });
  }
  // A plan whose days all lie outside its time would be saved and never act.
  const isActing = findCommonDay([{ startDate, repeat: toRepeat(draft) }]) !== undefined;
  return isActing ? undefined : formatMessage({ id: 'plan-repeat-days-required' });
}

/**
 * The entries carry no id, even when the draft was read from a stored plan.
 */
export function toPlans(draft: PlanDraft, targets: readonly PlanTarget[]): PlanEntry[] {
  const { type, startDate } = draft;
  const repeat = toRepeat(draft);
  return targets.map(({ sn, screenId, ...target }) => ({
    sn,
    screenId,
    type,
    startDate,
    ...(repeat && { repeat }),
    ...(type === PlanStrategyKind.brightness
      ? { brightnessStrategy: toBrightness(draft, target.subScreenId) }
      : { relayStrategy: toRelay(draft, target) }),
  }));
}

/**
 * Only a missing first time becomes the whole day; an empty text would go through as it is. Either
 * the brightness or the sensor is written, depending on the mode, so a leftover value of the other
 * is not saved.
 */
function toBrightness(
  { adjustMode, times: [time = ALL_DAY], ...draft }: PlanDraft,
  subScreenId?: number,
): NonNullable<PlanEntry['brightnessStrategy']> {
  const [startTime, endTime] = time;
  return {
    adjustMode,
    startTime,
    endTime,
    ...(adjustMode === BrightnessAdjustMode.specifiedLight
      ? { brightness: draft.brightness }
      : { lightSensorId: draft.lightSensorId }),
    ...(subScreenId !== undefined && { subScreenId }),
  };
}

function toRelay(
  { controlMode, times, temperatureType, temperatureRanges, humidityRanges }: PlanDraft,
  { multiCardId = 0, channelIndex = 0 }: Partial<PlanTarget>,
): NonNullable<PlanEntry['relayStrategy']> {
  // The list of times is present in every mode and stays empty unless the relay is switched by
  // time.
  const base = { multiCardId, channelIndex, controlMode, timeConfigs: [] };
  if (controlMode === RelayStrategyKind.humidity) return { ...base, humidityRanges: [...humidityRanges] };
  if (controlMode === RelayStrategyKind.temperature) {
    return { ...base, temperatureType, temperatureRanges: [...temperatureRanges] };
  }
  return {
    ...base,
    timeConfigs: joinTimes(times).map(([enableTime, disEnableTime]) => ({ enableTime, disEnableTime })),
  };
}

/** Joins times that meet or overlap. At the end of each the relay goes off, even if another one is to keep it on. */
function joinTimes(times: readonly TimePair[]): TimePair[] {
  const joined: TimePair[] = [];
  // Sorting compares each pair as one text, so the start decides first and then the end.
  // 08:00–12:00, 12:00–14:00 and 13:00–13:30 become 08:00–14:00, while 15:00–16:00 stays apart.
  for (const [start, end] of times.toSorted()) {
    const last = joined.at(-1);
    if (!last || start > last[1]) joined.push([start, end]);
    else if (end > last[1]) joined[joined.length - 1] = [last[0], end];
  }
  return joined;
}

/**
 * Writes only the day field of the chosen kind, so that readRepeatKind does not find days left
 * from another choice. Without a repetition, the end and the excepted days are dropped as well.
 */
function toRepeat({ repeatKind, endDate, exceptDates, ...draft }: PlanDraft): PlanRepeat | undefined {
  if (repeatKind === RepeatKind.never) return undefined;
  return {
    ...(repeatKind === RepeatKind.daily && { everyDays: 1 }),
    ...(repeatKind === RepeatKind.everyDays && { everyDays: draft.everyDays }),
    ...(repeatKind === RepeatKind.weekly && { weekdays: [...draft.weekdays] }),
    ...(repeatKind === RepeatKind.monthly && { monthDays: [...draft.monthDays] }),
    ...(endDate && { endDate }),
    ...(exceptDates?.length && { exceptDates: [...exceptDates] }),
  };
}
