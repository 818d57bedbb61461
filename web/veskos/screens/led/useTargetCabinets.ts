import { useMemo } from 'react';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { LedScreenShare } from '../../foundation/types/topology';
import type { DeviceCabinet } from './cabinetSettings';

/**
 * What the settings of cabinets are about: those that are selected, else all on these screens. With only empty places
 * selected there is nothing to set, and least of all the whole wall.
 */
export function useTargetCabinets(shares: readonly LedScreenShare[]): readonly DeviceCabinet[] {
  const selected = useLedScreenStore(({ currentCabinetIdsMap }) => currentCabinetIdsMap);
  const hasPlaces = useLedScreenStore(({ currentEmptyCabinetIds }) => currentEmptyCabinetIds.length > 0);
  const [sections] = useDeviceStoresByKey(
    useMemo(() => [...new Set(shares.map(({ sn }) => sn))], [shares]),
    DeviceStoreKey.cabinetList,
  );
  return useMemo(() => {
    if (selected.size === 0 && hasPlaces) return [];
    return sections.flatMap(({ sn, data }) => {
      if (!data || 'bcpList' in data) return [];
      const placed = new Set(
        shares
          .filter((share) => share.sn === sn)
          .flatMap(({ canvasInfoList }) => canvasInfoList)
          .flatMap(({ topologyList }) => topologyList.map(({ cabinetID }) => cabinetID)),
      );
      const chosen = selected.size > 0 ? new Set(selected.get(sn)) : placed;
      return data
        .filter(({ cabinetID }) => chosen.has(cabinetID) && placed.has(cabinetID))
        .map((one) => ({ ...one, sn }));
    });
  }, [sections, shares, selected, hasPlaces]);
}
