/*
 * Joins the device list, four stores kept per device and the maintenance statuses into one flat
 * list with a row per cabinet. The entries of each store are matched to a device by its serial
 * number. A change to any of these sources builds all rows anew, and otherwise the same array is
 * returned.
 */
import { useMemo } from 'react';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { getSlotName } from '../../device/cards/describedCardNames';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { UpgradeState } from '../../foundation/enums/cabinets';
import { DeviceBusinessState, DeviceOccupant, DeviceOnlineState } from '../../foundation/enums/device';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { CabinetRecord } from '../../foundation/types/cabinet';
import { toCabinetPosition } from '../monitor/monitoringRules';
import { useBoxMaintain } from './boxMaintainPresenter';
import type { CabinetMaintenanceRow } from './cabinetRows';

/**
 * Stands in where a device has no usable cabinet list, so that the mapping below simply yields no
 * rows.
 */
const NONE: readonly CabinetRecord[] = [];

/** Gives the rows for the cabinets of these devices, in the order of the devices. */
export function useCabinetRows(snList: readonly string[]): CabinetMaintenanceRow[] {
  // This list sets the order of the rows. A device in it without a cabinet entry adds none.
  const devices = useDeviceListStore(({ deviceList }) => deviceList);
  const [cabinets] = useDeviceStoresByKey(snList, DeviceStoreKey.cabinetList);
  const [ports] = useDeviceStoresByKey(snList, DeviceStoreKey.netPortList);
  const [occupants] = useDeviceStoresByKey(snList, DeviceStoreKey.deviceOccupyStatus);
  const [descriptions] = useDeviceStoresByKey(snList, DeviceStoreKey.xml);
  const statuses = useBoxMaintain((state) => state.statuses);
  return useMemo(
    () =>
      devices.flatMap(({ sn, ip, deviceName, status, online }) => {
        // A device that has gone keeps its last state, which may well be a free one.
        const deviceStatus = online === DeviceOnlineState.offline ? DeviceBusinessState.invalidState : status;
        const list = cabinets.find((entry) => entry.sn === sn)?.data;
        // A device without an entry counts as free, so a missing occupant does not hold its
        // cabinets back.
        const deviceOccupyStatus = occupants.find((entry) => entry.sn === sn)?.data ?? { status: DeviceOccupant.free };
        const ownPorts = ports.find((entry) => entry.sn === sn)?.data ?? [];
        const description = descriptions.find((entry) => entry.sn === sn)?.data;
        // The store may hold an object with a bcpList instead of an array of cabinets, and mapping
        // over that would throw.
        return (list && !('bcpList' in list) ? list : NONE).map((cabinet) => {
          const { cabinetID, cabinetBaseInfo, version, slotID, netportID } = cabinet;
          const { manufacturer, modelName, receivingCardModelName } = cabinetBaseInfo;
          // Serial number A and cabinet 7 give A_7. The same key looks up the upgrade status
          // below, where a missing entry means normal, so both sides must build it alike.
          const cabinetId = `${sn}_${cabinetID}`;
          return {
            cabinetId,
            cabinetID,
            manufacturer,
            modelName,
            receivingCardModelName,
            version,
            slotID,
            netportID,
            sn,
            ip,
            deviceName,
            deviceStatus,
            deviceOccupyStatus,
            cardName: getSlotName(slotID, description),
            status: statuses[cabinetId] ?? UpgradeState.normal,
            position: toCabinetPosition(deviceName, cabinet, ownPorts),
          };
        });
      }),
    [devices, cabinets, ports, occupants, descriptions, statuses],
  );
}
