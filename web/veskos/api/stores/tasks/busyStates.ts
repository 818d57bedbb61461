import { DeviceBusinessState } from '../../../foundation/enums/device';

/** Says whether a device is busy. A record without a state counts as free. */
export const isDeviceStatusBusy = (device: { status?: unknown } | undefined) =>
  typeof device?.status === 'number' && device.status !== DeviceBusinessState.businessFree;

export const isDeviceFreeOrTaking = (state: DeviceBusinessState | undefined) =>
  state === DeviceBusinessState.businessFree || state === DeviceBusinessState.isTake;

/**
 * Says whether the devices' states forbid an operation. An empty list forbids it too, because nothing is known of the
 * devices.
 */
export const hasBlockingDeviceStatus = (isChecked: boolean, states: readonly (DeviceBusinessState | undefined)[]) =>
  isChecked && (states.length === 0 || !states.every(isDeviceFreeOrTaking));
