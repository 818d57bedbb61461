import { useMemo } from 'react';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { CabinetRecord } from '../../foundation/types/cabinet';
import type { LedScreenShare } from '../../foundation/types/topology';

/** Gives the records from which the diagram of an LED screen is made, or with `sn` only those of that device. */
export function useWallSources(guid: string | undefined, sn?: string) {
  const all = useLedScreenStore(({ ledScreenList }) => ledScreenList);
  const shares = useMemo(
    () => all.filter((share) => share.guid === guid && (sn === undefined || share.sn === sn)),
    [all, guid, sn],
  );
  const cabinets = useCabinetRecords(shares);
  return useMemo(() => ({ shares, cabinets }), [shares, cabinets]);
}

/** Gives the cabinets that the devices of these shares list, by serial number. */
export function useCabinetRecords(shares: readonly Pick<LedScreenShare, 'sn'>[]) {
  const snList = useMemo(() => [...new Set(shares.map((share) => share.sn))], [shares]);
  const [sections] = useDeviceStoresByKey(snList, DeviceStoreKey.cabinetList);
  return useMemo(
    () =>
      new Map(
        sections.map(({ sn: owner, data }): [string, readonly CabinetRecord[]] => [
          owner,
          data && !('bcpList' in data) ? data : [],
        ]),
      ),
    [sections],
  );
}
