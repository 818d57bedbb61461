import type {
  BrightnessAdjustMode,
  PlanChangeOrigin,
  PlanChartStyle,
  PlanFailureReason,
  PlanOperation,
  PlanStrategyKind,
  RelayChannelAction,
  RelayMode,
  RelayStrategyKind,
  TemperatureKind,
} from '../enums/schedule';
import type { OnOff } from '../enums/screen';

// Times of day are "HH:mm:ss" and dates "YYYY-MM-DD", both by the clock of the device.

export interface BrightnessStrategy {
  adjustMode: BrightnessAdjustMode;
  startTime: string;
  endTime: string;
  /** In per cent. Only where no light sensor decides. */
  brightness?: number;
  /** The sensor whose table decides, where one does. */
  lightSensorId?: number;
  /** Without one the whole screen is meant. */
  subScreenId?: number;
}

export interface RelayTimeConfig {
  enableTime: string;
  disEnableTime: string;
}

/** What a relay does while a measured value lies in the range. The first range that holds the value decides. */
export interface RelayRange {
  min: number;
  max: number;
  action: RelayChannelAction;
}

export interface RelayStrategy {
  multiCardId: number;
  /** Counted from 0. */
  channelIndex: number;
  controlMode: RelayStrategyKind;
  timeConfigs: RelayTimeConfig[];
  temperatureType?: TemperatureKind;
  /** In degrees Celsius. */
  temperatureRanges?: RelayRange[];
  /** In per cent. */
  humidityRanges?: RelayRange[];
}

/** The days on which a plan acts again. Without a rule for the days it acts on none but its first. */
export interface PlanRepeat {
  everyDays?: number;
  /** Counted from Sunday as 0. */
  weekdays?: number[];
  /** A month that lacks the day is skipped. */
  monthDays?: number[];
  /** The last day. */
  endDate?: string;
  /** Days that were changed or deleted by themselves. */
  exceptDates?: string[];
}

export interface SchedulePlan {
  id: number;
  /** The device that keeps the plan, and by whose clock it runs. */
  sn: string;
  screenId: number;
  type: PlanStrategyKind;
  /** This or the next, by the type. */
  brightnessStrategy?: BrightnessStrategy;
  relayStrategy?: RelayStrategy;
  startDate: string;
  /** Absent in a plan for one day. */
  repeat?: PlanRepeat;
}

/** A plan as it is sent. The service numbers those that have no id yet. */
export type PlanEntry = Omit<SchedulePlan, 'id'> & { id?: number };

/** A plan was run by its device, or changed by an operator. */
export interface PlanLogRecord {
  timeMs: number;
  origin: PlanChangeOrigin;
  operation?: PlanOperation;
  result: PlanFailureReason;
  plan: SchedulePlan;
  /** As it was called then. */
  screenName?: string;
  /** In per cent, as planned and as measured after the run. */
  targetBrightness?: number;
  actualBrightness?: number;
  channelAction?: RelayChannelAction;
  /** The cabinets that were not reached, by their port. Both are numbered as on the device. */
  offline?: { port: number; cabinets: number[] }[];
  /** A run that has failed did set a brightness, on some cabinets or without its sensor. */
  isPartial?: boolean;
}

/** What the plans of one screen have in common. */
export interface PlanAttributes {
  /** The delay is in seconds. */
  relay: { adjustMode: RelayMode; startDelay: number };
}

/** Brightness is in per cent. */
export interface BrightnessTable {
  adjustMode: PlanChartStyle;
  rows: { lux: number; brightness: number }[];
  /** For the time in which the sensor does not work. */
  failedBrightnessInfo: { enable: OnOff; brightness: number };
}

export interface LightSensor {
  id: number;
  multiCardId: number;
  channel: number;
  lux: number;
  isFailed?: boolean;
  table: BrightnessTable;
}

/** A multifunction card, whose relays switch the power of the wall. */
export interface MultiCard {
  multiCardId: number;
  screenId: number;
  channels: { index: number; state: OnOff }[];
  /** Of the air at the card, in per cent. */
  humidity?: number;
}
