import { DeviceBusinessState } from '../../../foundation/enums/device';

/** Says whether a device is busy. A record without a state counts as free. */
export const isDeviceStatusBusy = (device: { status?: unknown } | undefined) =>
  typeof device?.status === 'number' && device.status !== DeviceBusinessState.businessFree;

/**
 * Says whether a device's work keeps the operator from its screens. A device that is only busy with something long
 * still takes edits, switches and presets.
 */
export const isBlockingScreens = (device: { status?: unknown } | undefined) =>
  isDeviceStatusBusy(device) && device?.status !== DeviceBusinessState.isTimeConsuming;

export const isDeviceFreeOrTaking = (state: DeviceBusinessState | undefined) =>
  state === DeviceBusinessState.businessFree || state === DeviceBusinessState.isTake;

/**
 * Says whether the devices' states forbid an operation. An empty list forbids it too, because nothing is known of the
 * devices.
 */
export const hasBlockingDeviceStatus = (isChecked: boolean, states: readonly (DeviceBusinessState | undefined)[]) =>
  isChecked && (states.length === 0 || !states.every(isDeviceFreeOrTaking));
