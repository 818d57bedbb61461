import { isOnAll, isOnAny } from '../../device/screenRules/commonState';
import { getScreensWithOutputs } from '../../device/screenRules/screenLookup';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { ScreenType } from '../../foundation/enums/screen';
import { readDeviceLayerList } from '../../foundation/stores/readDeviceSections';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { areLayersKnown } from '../../layers/lookups/areLayersKnown';

/** Whether the audience may see the screen. A device whose layers are not loaded is taken to show some. */
export function isScreenOnAir(screen: ScreenRecord): boolean {
  if (getScreensWithOutputs([screen]).length === 0) return false;
  const showsLayers = (sn: string) =>
    !areLayersKnown(sn) ||
    readDeviceLayerList(sn).some(
      ({ enable, layerIdObj }) =>
        enable && layerIdObj.screenGuid === screen.guid && layerIdObj.sceneType === RegionFlag.PGM,
    );
  return isOnAny(screen, ({ freeze }) => freeze) || screen.snList.some(showsLayers);
}

/** Whether the audience sees the screen now. It sees neither a black screen nor a multiviewer. */
export const isSeen = (screen: ScreenRecord) =>
  !isOnAll(screen, ({ ftb }) => ftb.enable) && screen.type !== ScreenType.MVR && isScreenOnAir(screen);
