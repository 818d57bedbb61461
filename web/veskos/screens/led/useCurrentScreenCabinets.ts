import { useMemo } from 'react';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import type { DeviceCabinet } from './cabinetSettings';

/** The cabinets of an LED screen, or of a group of them, in the choices that the controls ask for. */
export function useCurrentScreenCabinets(screen: Pick<ScreenRecord, 'guid' | 'snList' | 'normalScreenList'>) {
  const { guid, snList, normalScreenList } = screen;
  const shares = useLedScreenStore(({ ledScreenList }) => ledScreenList);
  const currentCabinetIdsMap = useLedScreenStore((state) => state.currentCabinetIdsMap);
  const subScreenId = useLedScreenStore(({ selectedSubScreens }) => selectedSubScreens.get(guid));
  const [lists] = useDeviceStoresByKey(snList, DeviceStoreKey.cabinetList);
  const [canvasLists] = useDeviceStoresByKey(snList, DeviceStoreKey.canvasList);

  return useMemo(() => {
    const guids = normalScreenList?.map((member) => member.guid) ?? [guid];
    const own = shares.filter((share) => guids.includes(share.guid));
    const canvases = own.flatMap(({ sn, canvasInfoList }) => canvasInfoList.map((canvas) => ({ ...canvas, sn })));
    const placed = new Set(
      canvases.flatMap(({ sn, topologyList }) => topologyList.map((one) => `${sn} ${one.cabinetID}`)),
    );
    const all = lists.flatMap(({ sn, data }): DeviceCabinet[] =>
      !data || 'bcpList' in data ? [] : data.map((cabinet) => ({ ...cabinet, sn })),
    );
    const currentLedAllCabinetList = all.filter(({ sn, cabinetID }) => placed.has(`${sn} ${cabinetID}`));
    const slots = new Set(
      canvasLists.flatMap(({ sn, data = [] }) =>
        data
          .filter(({ canvasID }) => canvases.some((canvas) => canvas.sn === sn && canvas.canvasID === canvasID))
          .map(({ slotID }) => `${sn} ${slotID}`),
      ),
    );
    const subScreens = own.flatMap(({ sn, subScreenList }) => subScreenList.map((one) => ({ ...one, sn })));
    // Each device numbers its own sub-screens, and the service dims all that have this number.
    const chosen = subScreens.filter(({ id }) => id === subScreenId);
    const covered = new Set(
      chosen.flatMap(({ sn, cabinetInfo }) => cabinetInfo.map(({ cabinetID }) => `${sn} ${cabinetID}`)),
    );
    return {
      /** Whether no canvas has a cabinet. */
      ledNotIncluded: placed.size === 0,
      currentCabinetIdsMap,
      currentSelectedCabinet: all.filter(({ sn, cabinetID }) => currentCabinetIdsMap.get(sn)?.includes(cabinetID)),
      /** The cabinets on the cards that drive the screen, also those without a place. */
      cabinetInfoList: all.filter(({ sn, cabinetIdObj }) => slots.has(`${sn} ${cabinetIdObj.slotId}`)),
      currentLedAllCabinetList,
      /** The cabinets of the chosen sub-screen, or else all. */
      curTargetCabinetList:
        subScreenId === undefined
          ? currentLedAllCabinetList
          : currentLedAllCabinetList.filter(({ sn, cabinetID }) => covered.has(`${sn} ${cabinetID}`)),
      subScreens,
      subScreen: chosen[0],
      /** Whether a sub-screen is chosen that is gone. */
      isSubScreenGone: subScreenId !== undefined && chosen.length === 0,
    };
  }, [guid, normalScreenList, shares, currentCabinetIdsMap, subScreenId, lists, canvasLists]);
}
