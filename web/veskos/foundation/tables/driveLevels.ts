// The levels that say how strongly a connector drives its cable, or amplifies what it receives.
import type { MessageId } from '../messages/lookup';
import type { InterfaceRecord } from '../types/interface';

const DRIVE_LEVEL_COUNT = 16;

/** The steps of a level, from 0 up. Their labels are mere numbers. */
export const DRIVE_GEARS = Array.from({ length: DRIVE_LEVEL_COUNT }, (_, gear) => ({
  value: gear,
  labelId: String(gear) as MessageId,
}));

/** The levels of an input before its device reports its own. */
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

/** The settings that an input supports before its device reports them. */
export const DEFAULT_DRIVE_SUPPORT = {
  eqSettingSupport: false,
  cdrSettingSupport: false,
  driverModeSupport: false,
};
