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

// The plans of the devices. Times of day are "HH:mm:ss" and dates "YYYY-MM-DD", both by the clock of the device.

export interface BrightnessStrategy {
  adjustMode: BrightnessAdjustMode;
  startTime: string;
  endTime: string;
  /** The brightness in per cent. Missing where a light sensor decides. */
  brightness?: number;
  /** The id of the light sensor whose table decides, if there is one. */
  lightSensorId?: number;
  /** The part of the screen. Without one the plan is for the whole screen. */
  subScreenId?: number;
}

export interface RelayTimeConfig {
  enableTime: string;
  disEnableTime: string;
}

/** The state of a relay while a measured value lies in this range. The first range that contains the value decides. */
export interface RelayRange {
  min: number;
  max: number;
  action: RelayChannelAction;
}

export interface RelayStrategy {
  multiCardId: number;
  /** The number of the relay, counted from 0. */
  channelIndex: number;
  controlMode: RelayStrategyKind;
  timeConfigs: RelayTimeConfig[];
  temperatureType?: TemperatureKind;
  /** The ranges of the temperature in degrees Celsius. */
  temperatureRanges?: RelayRange[];
  /** The ranges of the humidity in per cent. */
  humidityRanges?: RelayRange[];
}

/** The days on which a plan is repeated. Without a rule for the days, it runs only on its first day. */
export interface PlanRepeat {
  everyDays?: number;
  /** The days of the week, counted from Sunday as 0. */
  weekdays?: number[];
  /** The days of the month. A month that lacks a day is skipped. */
  monthDays?: number[];
  /** The last day on which the plan runs. */
  endDate?: string;
  /** The days that were changed or deleted individually. */
  exceptDates?: string[];
}

export interface SchedulePlan {
  id: number;
  /** The device that stores the plan and whose clock it follows. */
  sn: string;
  screenId: number;
  type: PlanStrategyKind;
  /** The strategy for the brightness. A plan has either this one or the next, depending on its type. */
  brightnessStrategy?: BrightnessStrategy;
  relayStrategy?: RelayStrategy;
  startDate: string;
  /** The repetition of the plan. Missing in a plan for one day. */
  repeat?: PlanRepeat;
}

/** A plan in a request. The service gives an id to each plan that has none yet. */
export type PlanEntry = Omit<SchedulePlan, 'id'> & { id?: number };

/** An entry of the log: a device has run a plan, or an operator has changed it. */
export interface PlanLogRecord {
  timeMs: number;
  origin: PlanChangeOrigin;
  operation?: PlanOperation;
  result: PlanFailureReason;
  plan: SchedulePlan;
  /** The name that the screen had at that time. */
  screenName?: string;
  /** The planned brightness in per cent. The measured one after the run follows. */
  targetBrightness?: number;
  actualBrightness?: number;
  channelAction?: RelayChannelAction;
  /** The cabinets that were not reached, by port. Ports and cabinets are numbered as on the device. */
  offline?: { port: number; cabinets: number[] }[];
  /** Whether a failed run has set a brightness all the same, on some cabinets or without its sensor. */
  isPartial?: boolean;
}

/** The settings that all plans of one screen share. */
export interface PlanAttributes {
  /** The settings of the relays. The delay is in seconds. */
  relay: { adjustMode: RelayMode; startDelay: number };
}

/** The brightness for each range of light that a sensor measures. Brightness is in per cent. */
export interface BrightnessTable {
  adjustMode: PlanChartStyle;
  rows: { lux: number; brightness: number }[];
  /** The brightness for the time in which the sensor does not work. */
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

/** A multifunction card, whose relays switch the power of the LED screen. */
export interface MultiCard {
  multiCardId: number;
  screenId: number;
  channels: { index: number; state: OnOff }[];
  /** The humidity of the air at the card, in per cent. */
  humidity?: number;
}
