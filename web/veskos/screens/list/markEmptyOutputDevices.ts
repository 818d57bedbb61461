import type { ScreenDeviceItem } from '../../foundation/types/screenRecord';

export type DisabledReason = 'EmptyOutput';

/** Marks the devices that belong to a screen but have none of its outputs. */
export const markEmptyOutputDevices = <Row extends { deviceList: readonly ScreenDeviceItem[] }>(rows: readonly Row[]) =>
  rows.map((row) => ({
    ...row,
    deviceList: row.deviceList.map((device) => {
      const disabled: DisabledReason[] = device.outputListLength === 0 ? ['EmptyOutput'] : [];
      return { ...device, disabled };
    }),
  }));
