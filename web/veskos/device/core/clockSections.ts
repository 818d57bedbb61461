import type { DeviceState } from '../../foundation/stores/deviceSections';

/** Keeps a clock together with its distance from the page's, since its time is over as soon as it is told. */
export const toClockSections = (clockInfo: NonNullable<DeviceState['clockInfo']>): DeviceState => ({
  clockInfo,
  clockDiff: clockInfo.time.timestamp - Date.now(),
});
