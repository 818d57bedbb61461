import { RegionFlag } from '../../foundation/enums/deviceData';
import { LayerSourceType } from '../../foundation/enums/source';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { LayerRecord } from '../../foundation/types/layer';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { readScreenSourceTypes, screenPgmSourceCode } from '../capabilities/screenFeatures';
import { getScreenLayers } from '../layerRules/layerLookup';
import type { Description } from '../utils/xml/readers';

export type PgmSourceScreen = ReturnType<typeof getPgmSourceScreens>[number];

/** The screens whose programme a layer of the active screen can show on this device. */
export function getPgmSourceScreens(
  { sn, description }: { sn: string; description: Description },
  screens: readonly ScreenRecord[],
  layers: readonly OnDevice<LayerRecord>[],
  activeGuid: string | undefined,
) {
  const active = screens.find(({ guid }) => guid === activeGuid);
  const offered = active ? readScreenSourceTypes(description, active.screenIdObj.type) : [];

  return screens
    .filter(({ enable, isSuperScreen, snList }) => enable && !isSuperScreen && snList.includes(sn))
    .filter(({ mosaic, thumbTiming }) => thumbTiming && mosaic.outputs.length > 0)
    .filter(({ screenIdObj }) => offered.includes(screenPgmSourceCode(LayerSourceType.PGM, screenIdObj.type)))
    .map(({ guid, screenId, deviceList, general, screenIdObj, mosaic, thumbTiming }) => ({
      sn,
      // The record has the id of the screen's main device, which may name another screen on this one.
      screenId: deviceList.find((share) => share.sn === sn)?.screenInfo.screenId ?? screenId,
      name: general.name,
      layerData: {
        pgmDisabled: false,
        pvwDisabled: false,
        pgmLayers: getScreenLayers(guid, layers, [RegionFlag.PGM]),
        pvwLayers: getScreenLayers(guid, layers, [RegionFlag.PVW]),
      },
      layout: mosaic.window,
      window: mosaic.window,
      type: screenIdObj.type,
      sourceType: LayerSourceType.PGM,
      outputs: mosaic.outputs,
      refresh: thumbTiming.frame,
      horizontal: { addTime: thumbTiming.width },
      vertical: { addTime: thumbTiming.height },
      interlaced: thumbTiming.interlaced,
    }));
}
