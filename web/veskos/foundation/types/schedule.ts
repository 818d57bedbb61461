import type { LIGHT_SENSOR, MULTI_CARD, PLAN } from '../../api/contract/records/scheduleShapes';
import type { Of } from '../../api/contract/records/shape';
import type {
  BrightnessAdjustMode,
  PlanChangeOrigin,
  PlanFailureReason,
  PlanOperation,
  RelayChannelAction,
  RelayMode,
} from '../enums/schedule';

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

export type RelayRange = NonNullable<RelayStrategy['temperatureRanges']>[number];
export type RelayStrategy = NonNullable<SchedulePlan['relayStrategy']>;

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

export type SchedulePlan = Of<typeof PLAN>;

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

export type BrightnessTable = LightSensor['table'];
export type LightSensor = Of<typeof LIGHT_SENSOR>;
export type MultiCard = Of<typeof MULTI_CARD>;
