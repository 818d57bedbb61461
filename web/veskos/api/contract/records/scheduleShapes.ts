import { isRecord } from '../../../../common/isRecord';
import type {
  PlanChartStyle,
  PlanStrategyKind,
  RelayChannelAction,
  RelayStrategyKind,
  TemperatureKind,
} from '../../../foundation/enums/schedule';
import { BrightnessAdjustMode, PlanChangeOrigin, PlanFailureReason } from '../../../foundation/enums/schedule';
import type { OnOff } from '../../../foundation/enums/screen';
import type { BrightnessStrategy, PlanAttributes, PlanLogRecord, PlanRepeat } from '../../../foundation/types/schedule';
import { ANYTHING, anything, choiceOf, ID, KEY_TEXT, optional, type Shape, shapeOf } from './shape';

/** The states of a relay for ranges of a measured value. The first range that contains the value decides. */
const RANGES = optional([{ min: 0, max: 0, action: 0 as RelayChannelAction }]);

const LIGHT = {
  adjustMode: 0,
  startTime: '00:00:00',
  endTime: '23:59:59',
  lightSensorId: ANYTHING,
  subScreenId: ANYTHING,
};
const DARK_OR_BRIGHTER: Shape<BrightnessStrategy> = shapeOf({ ...LIGHT, brightness: shapeOf(0) });
const BY_SENSOR: Shape<BrightnessStrategy> = shapeOf({ ...LIGHT, brightness: optional(0) });

/** A plan that sets a brightness always has one. If it is missing, the plan makes the wall dark. */
const BRIGHTNESS_STRATEGY = choiceOf<BrightnessStrategy>((strategy) =>
  isRecord(strategy) && Number(strategy.adjustMode) === BrightnessAdjustMode.specifiedLight
    ? DARK_OR_BRIGHTER
    : BY_SENSOR,
);

export const PLAN = shapeOf({
  id: ID,
  /** The device that stores the plan and whose clock it follows. */
  sn: KEY_TEXT,
  screenId: 0,
  type: 0 as PlanStrategyKind,
  /** The strategy for the brightness. A plan has either this one or the next, depending on its type. */
  brightnessStrategy: { ...BRIGHTNESS_STRATEGY, absent: undefined } as Shape<BrightnessStrategy | undefined>,
  relayStrategy: optional({
    multiCardId: 0,
    /** The number of the relay, counted from 0. */
    channelIndex: 0,
    controlMode: 0 as RelayStrategyKind,
    timeConfigs: [{ enableTime: '00:00:00', disEnableTime: '23:59:59' }],
    temperatureType: anything<TemperatureKind | undefined>(),
    /** The ranges of the temperature in degrees Celsius. */
    temperatureRanges: RANGES,
    /** The ranges of the humidity in per cent. */
    humidityRanges: RANGES,
  }),
  startDate: KEY_TEXT,
  /** The repetition of the plan. Missing in a plan for one day. */
  repeat: anything<PlanRepeat | undefined>(),
});

const LOGGED = {
  timeMs: 0,
  origin: 0,
  operation: ANYTHING,
  result: 0,
  plan: PLAN,
  screenName: ANYTHING,
  targetBrightness: ANYTHING,
  actualBrightness: ANYTHING,
  channelAction: ANYTHING,
  offline: ANYTHING,
  isPartial: ANYTHING,
};
const ZERO: Shape<number> = shapeOf(0);
const CHANGED_PLAN: Shape<PlanLogRecord> = shapeOf({ ...LOGGED, operation: ZERO });
const SWITCHED_CHANNEL: Shape<PlanLogRecord> = shapeOf({ ...LOGGED, channelAction: ZERO });
const DIMMED_WALL: Shape<PlanLogRecord> = shapeOf({ ...LOGGED, targetBrightness: ZERO });
const FAILED_RUN: Shape<PlanLogRecord> = shapeOf(LOGGED);

/** Each kind of entry always has one value, which is missing if it is 0. A run that has failed may have had no aim. */
export const PLAN_LOG_RECORD = choiceOf<PlanLogRecord>((record) => {
  if (!isRecord(record)) return FAILED_RUN;
  if (Number(record.origin) === PlanChangeOrigin.userOperate) return CHANGED_PLAN;
  if (Number(record.result ?? PlanFailureReason.success) !== PlanFailureReason.success) return FAILED_RUN;
  return isRecord(record.plan) && record.plan.relayStrategy ? SWITCHED_CHANNEL : DIMMED_WALL;
});

export const LIGHT_SENSOR = shapeOf({
  id: ID,
  multiCardId: 0,
  channel: 0,
  lux: 0,
  isFailed: anything<boolean | undefined>(),
  /** The brightness for each range of light that a sensor measures. Brightness is in per cent. */
  table: {
    adjustMode: 0 as PlanChartStyle,
    rows: [{ lux: 0, brightness: 0 }],
    /** The brightness for the time in which the sensor does not work. */
    failedBrightnessInfo: { enable: 0 as OnOff, brightness: 0 },
  },
});

/** A multifunction card, whose relays switch the power of the LED screen. */
export const MULTI_CARD = shapeOf({
  multiCardId: ID,
  screenId: 0,
  channels: [{ index: 0, state: 0 as OnOff }],
  /** The humidity of the air at the card, in per cent. */
  humidity: anything<number | undefined>(),
});

export const SCREEN_RELAYS: Shape<PlanAttributes & { screenId: number }> = shapeOf({
  screenId: ID,
  relay: { adjustMode: 0, startDelay: 0 },
});
