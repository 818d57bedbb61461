import { useEffect, useMemo, useState } from 'react';
import { serviceConnectionAtom } from '../../../api/stores/serviceConnection';
import { retryUntilDone } from '../../../device/core/Retry';
import { useDeviceStoresByKey } from '../../../device/hooks/useDeviceStoresByKey';
import { useProjectEnd } from '../../../device/hooks/useProjectEnd';
import { ScreenType } from '../../../foundation/enums/screen';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import type { CabinetRecord } from '../../../foundation/types/cabinet';
import type { CabinetGroupRecord, LedScreenShare } from '../../../foundation/types/topology';
import { cabinetGroupsAtom, loadCabinetGroups } from '../../../screens/led/cabinetGroups';
import { findWallObstacle, isWallLocked } from '../../../screens/led/wallObstacle';
import { useScreenStore } from '../../../screens/stores/screenStore';
import type { WallPicture } from '../diagram/WallView';
import { buildWallScene, type WallScene } from '../diagram/wallScene';
import { emptyPlacesAtom, listEmptyPlaces, loadEmptyPlaces } from '../edit/emptyPlaces';
import { swiftLayoutAtom, withSwiftLayout } from '../edit/swiftLayout';
import { restoreUnsentCanvases } from '../edit/wallEdits';
import { useLayerPictures } from '../useLayerPictures';
import { useWallSources } from '../useWallSources';

/** The LED screen that is chosen, as far as the chosen device carries it. */
export interface OpenWall {
  guid: string;
  sn: string;
  scene: WallScene;
  shares: readonly LedScreenShare[];
  cabinets: ReadonlyMap<string, readonly CabinetRecord[]>;
  groups: readonly CabinetGroupRecord[];
  pictures: readonly WallPicture[];
  isLocked: boolean;
  /** Why nothing can be changed now. */
  obstacle: string | undefined;
}

export function useOpenWall(): OpenWall | undefined {
  const screen = useScreenStore(({ currentScreen }) => currentScreen);
  const [chosenSn] = useScreenStore(({ selectedDevice }) => selectedDevice);
  const isLed = screen?.type === ScreenType.LED && !screen.isSuperScreen;
  const guid = isLed ? screen.guid : undefined;
  const sn = chosenSn && screen?.snList.includes(chosenSn) ? chosenSn : screen?.snList[0];
  const { shares, cabinets } = useWallSources(guid, sn);
  // The obstacle and the lock are read from these two sections, so they are followed.
  useDeviceStoresByKey(screen?.snList ?? [], DeviceStoreKey.baseInfo);
  useAtomValue(serviceConnectionAtom);
  const swift = useAtomValue(swiftLayoutAtom);
  const places = useAtomValue(emptyPlacesAtom);
  const allGroups = useAtomValue(cabinetGroupsAtom);
  const groups = useMemo(() => allGroups.filter((group) => group.guid === guid), [allGroups, guid]);
  const pictures = useLayerPictures(shares);

  useEffect(() => {
    void loadEmptyPlaces();
    void restoreUnsentCanvases();
  }, []);
  const [replacedCount, setReplacedCount] = useState(0);
  useProjectEnd(screen?.snList ?? [], () => setReplacedCount(replacedCount + 1));
  useEffect(() => {
    if (guid) return retryUntilDone(async () => !(await loadCabinetGroups(guid))?.isUnanswered);
  }, [guid, replacedCount]);

  const scene = useMemo(
    () =>
      buildWallScene({
        cabinets,
        shares: shares.map((share) => withSwiftLayout(share, swift)),
        groups,
        emptyPlaces: listEmptyPlaces(places, guid),
      }),
    [shares, cabinets, swift, groups, places, guid],
  );
  if (!guid || !sn || !screen) return undefined;
  const state = { isLocked: isWallLocked(screen, sn), obstacle: findWallObstacle(screen, sn) };
  return { guid, sn, scene, shares, cabinets, groups, pictures, ...state };
}
