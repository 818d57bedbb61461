import { KvmSource } from '../../foundation/enums/peripherals';

/** The signals that a preset of the keyboard and mouse can be for. */
export const KVM_SOURCE_OPTIONS = [
  { label: 'MVR1', value: KvmSource.MVR1 },
  { label: 'MVR2', value: KvmSource.MVR2 },
  { label: 'HDMI IN', value: KvmSource.HIMIIN },
] as const;

export const KVM_PRESET_LIMIT = { max: 3 } as const;

/** The number of screens among which one preset moves the mouse. */
export const KVM_SCREEN_COUNT_RANGE = { min: 1, max: 16 } as const;
