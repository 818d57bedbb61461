import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { stopAll } from '../../foundation/utils/stopAll';
import { checkVpuBorrowRelations } from '../cards/borrowedVpu';
import { deviceManager } from '../core/DeviceManager';

/** Warns of broken loans of layer resources, on all devices of the project. Gives the function that ends it. */
export function followVpuLoans(): () => void {
  const check = (sn: string) => {
    const device = useDeviceListStore.getState().deviceList.find((one) => one.sn === sn);
    if (device) checkVpuBorrowRelations(device, formatMessage);
  };
  for (const { sn } of useDeviceListStore.getState().deviceList) check(sn);
  return stopAll(
    useDeviceListStore.subscribe(({ deviceList }, before) => {
      if (deviceList === before.deviceList) return;
      const known = new Set(before.deviceList.map(({ sn }) => sn));
      for (const { sn } of deviceList) if (!known.has(sn)) check(sn);
    }),
    deviceManager.watchSection(DeviceStoreKey.vpu, check),
    // A card may be reported as gone before or after the loan that it breaks.
    deviceManager.watchSection(DeviceStoreKey.subcardList, check),
    // Only the description tells whether the device lends at all, and it may come later.
    deviceManager.watchSection(DeviceStoreKey.xml, check),
  );
}
