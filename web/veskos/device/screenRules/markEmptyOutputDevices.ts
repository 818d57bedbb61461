/** Why a device cannot be picked for a screen. */
export enum DeviceDisabledReason {
  EmptyOutput = 'EmptyOutput',
}

/**
 * An empty `disabled` list means no reason against the device. It is truthy, so its length has to
 * be tested.
 */
type Marked<Device> = Device & { disabled: DeviceDisabledReason[] };

/**
 * Copies each entry and device and leaves the given ones as they are.
 */
export function markEmptyOutputDevices<Entry extends { deviceList: readonly { outputListLength: number }[] }>(
  entries: readonly Entry[],
): (Omit<Entry, 'deviceList'> & { deviceList: Marked<Entry['deviceList'][number]>[] })[] {
  return entries.map((entry) => ({
    ...entry,
    deviceList: entry.deviceList.map((device) => ({
      ...device,
      disabled: device.outputListLength === 0 ? [DeviceDisabledReason.EmptyOutput] : [],
    })),
  }));
}
