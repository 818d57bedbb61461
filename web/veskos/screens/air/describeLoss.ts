import { isRectIntersecting } from '../../../common/geometry/rectangles';
import { getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { getScreenLayers } from '../../device/layerRules/layerLookup';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { formatMessage } from '../../foundation/messages/lookup';
import { readDeviceLayerList } from '../../foundation/stores/readDeviceSections';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { MosaicOutput } from '../../foundation/types/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { getSourceLabel } from '../../layers/lookups/sourceLabel';
import { isSeen } from './isScreenOnAir';

type Output = OnDevice<MosaicOutput>;

/**
 * Says what the audience loses when these outputs leave their screen. Gives nothing for a screen of which the audience
 * sees nothing.
 */
export function describeLoss(screen: ScreenRecord, outputs: readonly Output[]): string | undefined {
  if (outputs.length === 0 || !isSeen(screen)) return undefined;
  const shown = outputs.flatMap((output) => listSources(screen, output));
  const sources = [...new Set(shown)].filter(Boolean).join(', ');
  const id = sources ? 'output-editor-loss-of' : 'output-editor-loss';
  return formatMessage({ id }, { name: screen.name, sources });
}

/** Gives the names of the sources that an output has on air. */
function listSources({ guid }: ScreenRecord, output: Output): string[] {
  const { sn } = output;
  const area = getOutputVisibleRect(output);
  return getScreenLayers(guid, readDeviceLayerList(sn), [RegionFlag.PGM])
    .filter(({ enable, window }) => enable !== OnOff.off && isRectIntersecting(window, area))
    .map((layer) => getSourceLabel({ ...layer, sn }));
}
