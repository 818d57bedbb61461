import { useMemo } from 'react';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { VpuBorrowMode } from '../../foundation/enums/cards';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';

/** Gives the slots whose cards lend their layer resources to another. */
export function useBorrowedOutSlots(sn: string | undefined): ReadonlySet<number> {
  const [entries] = useDeviceStoresByKey(sn ? [sn] : [], DeviceStoreKey.vpu);
  return useMemo(
    () =>
      new Set(
        entries
          .flatMap(({ data }) => data?.relations ?? [])
          .flatMap(({ mode, slotId }) => (mode === VpuBorrowMode.borrowOut ? slotId : [])),
      ),
    [entries],
  );
}
