import type {
  LightSensor,
  MultiCard,
  PlanAttributes,
  PlanLogRecord,
  RelayRange,
  SchedulePlan,
} from '../../../foundation/types/schedule';
import { ANYTHING, ID, KEY_TEXT, optional, shapeOf } from './shape';

const RANGES = optional<RelayRange[]>([{ min: 0, max: 0, action: 0 }]);

export const PLAN = shapeOf<SchedulePlan>({
  id: ID,
  sn: KEY_TEXT,
  screenId: 0,
  type: 0,
  brightnessStrategy: optional<NonNullable<SchedulePlan['brightnessStrategy']>>({
    adjustMode: 0,
    startTime: '00:00:00',
    endTime: '23:59:59',
    brightness: optional<number>(0),
    lightSensorId: ANYTHING,
    subScreenId: ANYTHING,
  }),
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

export const PLAN_LOG_RECORD = shapeOf<PlanLogRecord>({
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
