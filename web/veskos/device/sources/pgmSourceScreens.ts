import { LayerSourceType } from '../../foundation/enums/source';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { readScreenSourceTypes, screenPgmSourceCode } from '../capabilities/screenFeatures';
import { findShare } from '../screenRules/commonState';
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
  const offered = active ? readScreenSourceTypes(description, active.type) : [];

  return screens
    .filter(({ enable, isSuperScreen, snList }) => enable && !isSuperScreen && snList.includes(sn))
    .filter(({ mosaic }) => mosaic.outputs.some((output) => output.sn === sn))
    .filter(({ type }) => offered.includes(screenPgmSourceCode(LayerSourceType.PGM, type)))
    .flatMap((screen) => {
      // This device knows its own share under an id of its own, and shows only that.
      const share = findShare(screen, sn);
      if (!share) return [];
      const { width, height } = share.mosaic.window;
      return { sn, sourceType: LayerSourceType.PGM, sourceId: share.screenId, name: screen.name, width, height };
    });
}
