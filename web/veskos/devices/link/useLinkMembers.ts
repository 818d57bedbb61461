/*
 * Joins the device list with the separately stored subcards of the wanted devices. The order is
 * that of the device list, and an sn without a record there is skipped.
 */
import { useMemo } from 'react';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';

/** Gives the records of these devices, with their cards as they are now. */
export function useLinkMembers(snList: readonly string[]) {
  const devices = useDeviceListStore(({ deviceList }) => deviceList);
  const [cards] = useDeviceStoresByKey(snList, DeviceStoreKey.subcardList);
  return useMemo(
    () =>
      devices
        .filter(({ sn }) => snList.includes(sn))
        .map((device) => {
          const own = cards.find(({ sn }) => sn === device.sn)?.data;
          // A card list that is missing or empty leaves the record untouched, with the subcards it
          // came with.
          return own && own.length > 0 ? { ...device, subcards: [...own] } : device;
        }),
    [devices, cards, snList],
  );
}
