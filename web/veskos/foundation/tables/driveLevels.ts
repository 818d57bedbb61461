// How strongly a connector drives its cable, or listens to it.
import type { MessageId } from '../messages/lookup';
import type { InterfaceRecord } from '../types/interface';

const DRIVE_LEVEL_COUNT = 16;

/** The gears of a level, from 0 up. Their labels are mere numbers. */
export const DRIVE_GEARS = Array.from({ length: DRIVE_LEVEL_COUNT }, (_, gear) => ({
  value: gear,
  labelId: String(gear) as MessageId,
}));

/** Those of an input before its device reports its own. */
export const DEFAULT_DRIVE_LEVELS: NonNullable<InterfaceRecord['inputDriver']> = {
  driverMode: 1,
  swingLevel: 1,
  CDRLevel: 1,
  EQLevel: 1,
};

export enum GainAmplitude {
  adaptive = 0,
  enhanced = 1,
}

export const GAIN_AMPLITUDE_OPTIONS: readonly { value: GainAmplitude; labelId: MessageId }[] = [
  { value: GainAmplitude.adaptive, labelId: 'input-gain-amplitude-adaptive' },
  { value: GainAmplitude.enhanced, labelId: 'input-gain-amplitude-enhanced' },
];

/** What an input can be told, before its device says so. */
export const DEFAULT_DRIVE_SUPPORT = {
  eqSettingSupport: false,
  cdrSettingSupport: false,
  driverModeSupport: false,
};
