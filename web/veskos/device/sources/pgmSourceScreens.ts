import { LayerSourceType } from '../../foundation/enums/source';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { readScreenSourceTypes, screenPgmSourceCode } from '../capabilities/screenFeatures';
import type { Description } from '../utils/xml/readers';
import type { SourceItem } from './sourceItems';

/**
 * Lists the screens whose programme a layer of the active screen can show on this device. Without an output on a
 * screen, the device has no picture of it.
 */
export function getPgmSourceScreens(
  { sn, description }: { sn: string; description: Description },
  screens: readonly ScreenRecord[],
  activeGuid: string | undefined,
): SourceItem[] {
  const active = screens.find(({ guid }) => guid === activeGuid);
  const offered = active ? readScreenSourceTypes(description, active.screenIdObj.type) : [];

  return screens
    .filter(({ enable, isSuperScreen, snList }) => enable && !isSuperScreen && snList.includes(sn))
    .filter(({ mosaic, thumbTiming }) => thumbTiming && mosaic.outputs.some((output) => output.sn === sn))
    .filter(({ screenIdObj }) => offered.includes(screenPgmSourceCode(LayerSourceType.PGM, screenIdObj.type)))
    .map(({ screenId, deviceList, general, mosaic }) => {
      // The record has the id and the window of the whole screen. This device knows its own share under another id, and
      // shows only that.
      const share = deviceList.find((one) => one.sn === sn)?.screenInfo ?? { screenId, mosaic };
      const { width, height } = share.mosaic.window;
      return { sn, sourceType: LayerSourceType.PGM, sourceId: share.screenId, name: general.name, width, height };
    });
}
