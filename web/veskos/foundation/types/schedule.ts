import type {
  BrightnessAdjustMode,
  PlanChangeOrigin,
  PlanChartStyle,
  PlanFailureReason,
  PlanOperation,
  PlanStrategyKind,
  RelayChannelAction,
  RelayStrategyKind,
} from '../enums/schedule';
import type { OnOff } from '../enums/screen';

// Times of day are "HH:mm:ss" and dates "YYYY-MM-DD", both by the clock of the device.

export interface BrightnessStrategy {
  adjustMode: BrightnessAdjustMode;
  startTime: string;
  endTime: string;
  /** In per cent. Only where no light sensor decides. */
  brightness?: number;
  subScreenId?: number;
}

export interface RelayTimeConfig {
  enableTime: string;
  disEnableTime: string;
}

export interface RelayStrategy {
  multiCardId: number;
  /** Counted from 0. */
  channelIndex: number;
  controlMode: RelayStrategyKind;
  timeConfigs: RelayTimeConfig[];
  /** In degrees Celsius. */
  temperatureRanges?: { min: number; max: number; action: RelayChannelAction }[];
}

export interface SchedulePlan {
  id: number;
  sn: string;
  screenId: number;
  type: PlanStrategyKind;
  /** This or the next, by the type. */
  brightnessStrategy?: BrightnessStrategy;
  relayStrategy?: RelayStrategy;
  startDate: string;
  /** Absent in a plan for one day. Weekdays count from Sunday as 0. */
  repeat?: { everyDays?: number; weekdays?: number[]; monthDays?: number[]; endDate?: string };
}

/** A plan was run by its device, or changed by an operator. */
export interface PlanLogRecord {
  timeMs: number;
  origin: PlanChangeOrigin;
  operation?: PlanOperation;
  result: PlanFailureReason;
  plan: SchedulePlan;
}

/** What the plans of one screen have in common. */
export interface PlanAttributes {
  /** The delay is in seconds. */
  relay: { adjustMode: number; startDelay: number };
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
  table: BrightnessTable;
}

/** A multifunction card, whose relays switch the power of the wall. */
export interface MultiCard {
  multiCardId: number;
  screenId: number;
  channels: { index: number; state: OnOff }[];
}
