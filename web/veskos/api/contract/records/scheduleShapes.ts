import { isRecord } from '../../../../common/isRecord';
import { BrightnessAdjustMode, PlanChangeOrigin, PlanFailureReason } from '../../../foundation/enums/schedule';
import type {
  BrightnessStrategy,
  LightSensor,
  MultiCard,
  PlanAttributes,
  PlanLogRecord,
  RelayRange,
  SchedulePlan,
} from '../../../foundation/types/schedule';
import { ANYTHING, choiceOf, ID, KEY_TEXT, optional, type Shape, shapeOf } from './shape';

const RANGES = optional<RelayRange[]>([{ min: 0, max: 0, action: 0 }]);

const LIGHT = {
  adjustMode: 0,
  startTime: '00:00:00',
  endTime: '23:59:59',
  lightSensorId: ANYTHING,
  subScreenId: ANYTHING,
};
const DARK_OR_BRIGHTER = shapeOf<BrightnessStrategy>({ ...LIGHT, brightness: shapeOf<number>(0) });
const BY_SENSOR = shapeOf<BrightnessStrategy>({ ...LIGHT, brightness: optional<number>(0) });

/** A plan that sets a brightness always has one. If it is missing, the plan makes the wall dark. */
const BRIGHTNESS_STRATEGY = choiceOf<BrightnessStrategy>((strategy) =>
  isRecord(strategy) && Number(strategy.adjustMode) === BrightnessAdjustMode.specifiedLight
    ? DARK_OR_BRIGHTER
    : BY_SENSOR,
);

export const PLAN = shapeOf<SchedulePlan>({
  id: ID,
  sn: KEY_TEXT,
  screenId: 0,
  type: 0,
  brightnessStrategy: { ...BRIGHTNESS_STRATEGY, absent: undefined } as Shape<BrightnessStrategy | undefined>,
  relayStrategy: optional<NonNullable<SchedulePlan['relayStrategy']>>({
    multiCardId: 0,
    channelIndex: 0,
    controlMode: 0,
    timeConfigs: [{ enableTime: '00:00:00', disEnableTime: '23:59:59' }],
    temperatureType: ANYTHING,
    temperatureRanges: RANGES,
    humidityRanges: RANGES,
  }),
  startDate: KEY_TEXT,
  repeat: ANYTHING,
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
const ZERO = shapeOf<number>(0);
const CHANGED_PLAN = shapeOf<PlanLogRecord>({ ...LOGGED, operation: ZERO });
const SWITCHED_CHANNEL = shapeOf<PlanLogRecord>({ ...LOGGED, channelAction: ZERO });
const DIMMED_WALL = shapeOf<PlanLogRecord>({ ...LOGGED, targetBrightness: ZERO });
const FAILED_RUN = shapeOf<PlanLogRecord>(LOGGED);

/** Each kind of entry always has one value, which is missing if it is 0. A run that has failed may have had no aim. */
export const PLAN_LOG_RECORD = choiceOf<PlanLogRecord>((record) => {
  if (!isRecord(record)) return FAILED_RUN;
  if (Number(record.origin) === PlanChangeOrigin.userOperate) return CHANGED_PLAN;
  if (Number(record.result ?? PlanFailureReason.success) !== PlanFailureReason.success) return FAILED_RUN;
  return isRecord(record.plan) && record.plan.relayStrategy ? SWITCHED_CHANNEL : DIMMED_WALL;
});

export const LIGHT_SENSOR = shapeOf<LightSensor>({
  id: ID,
  multiCardId: 0,
  channel: 0,
  lux: 0,
  isFailed: ANYTHING,
  table: {
    adjustMode: 0,
    rows: [{ lux: 0, brightness: 0 }],
    failedBrightnessInfo: { enable: 0, brightness: 0 },
  },
});

export const MULTI_CARD = shapeOf<MultiCard>({
  multiCardId: ID,
  screenId: 0,
  channels: [{ index: 0, state: 0 }],
  humidity: ANYTHING,
});

export const SCREEN_RELAYS = shapeOf<PlanAttributes & { screenId: number }>({
  screenId: ID,
  relay: { adjustMode: 0, startDelay: 0 },
});
