import { deviceManager } from '../../device/core/DeviceManager';
import { isOnAll, isOnAny } from '../../device/screenRules/commonState';
import { getScreensWithOutputs } from '../../device/screenRules/screenLookup';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { ScreenType } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { ScreenRecord } from '../../foundation/types/screenRecord';

/** Whether the audience may see the screen. A device whose layers are not loaded is taken to show some. */
export function isScreenOnAir(screen: ScreenRecord): boolean {
  if (getScreensWithOutputs([screen]).length === 0) return false;
  const showsLayers = (sn: string) =>
    deviceManager
      .getDeviceStoreByKey(sn, DeviceStoreKey.layerList)
      ?.some(
        ({ enable, layerIdObj }) =>
          enable && layerIdObj.screenGuid === screen.guid && layerIdObj.sceneType === RegionFlag.PGM,
      ) ?? true;
  return isOnAny(screen, ({ freeze }) => freeze) || screen.snList.some(showsLayers);
}

/** Whether the audience sees the screen now. It sees neither a black screen nor a multiviewer. */
export const isSeen = (screen: ScreenRecord) =>
  !isOnAll(screen, ({ ftb }) => ftb.enable) && screen.type !== ScreenType.MVR && isScreenOnAir(screen);
