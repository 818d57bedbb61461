// How strongly a connector drives its cable, or listens to it.
import type { MessageId } from '../messages/lookup';
import type { InterfaceRecord } from '../types/interface';

/** Each level is a gear from 0 up. */
export const DRIVE_LEVEL_COUNT = 16;

/** Those of an input before its device reports its own. */
export const DEFAULT_DRIVE_LEVELS: NonNullable<InterfaceRecord['inputDriver']> = {
  driverMode: 1,
  swingLevel: 1,
  CDRLevel: 1,
  EQLevel: 1,
};

export const GAIN_AMPLITUDE_OPTIONS: readonly { value: number; labelId: MessageId }[] = [
  { value: 0, labelId: 'input-gain-amplitude-adaptive' },
  { value: 1, labelId: 'input-gain-amplitude-enhanced' },
];

/** What an input can be told, before its device says so. */
export const DEFAULT_DRIVE_SUPPORT = {
  eqSettingSupport: false,
  cdrSettingSupport: false,
  driverModeSupport: false,
};
