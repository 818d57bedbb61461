import { getBoundingRect } from '../../../common/geometry/rectangles';
import { getCanvasRect } from '../../device/geometry/outputGeometry';
import { coversWindow, listDrawnLayers } from '../../device/layerRules/drawnLayers';
import { getScreenLayers } from '../../device/layerRules/layerLookup';
import { getShownPicture } from '../../device/layerRules/shownPicture';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { LayerSourceType } from '../../foundation/enums/source';
import type { LayerRecord } from '../../foundation/types/layer';
import type { LedScreenShare } from '../../foundation/types/topology';
import { toCssColour } from '../../foundation/utils/cssColours';
import type { Palette } from '../canvas/paint/Palette';
import { clip, fill, type Quad, showPicture, WHOLE } from '../canvas/paint/quads';
import { mapRect } from '../canvas/view/windowPlacement';
import type { WallPicture } from './diagram/WallView';

/** The opacity of the pictures. The cabinets still have to be seen under them. */
const ALPHA = 0.55;

/**
 * Gives the pictures of the layers that a device has on air on an LED screen, as far as they lie on its canvases. Texts
 * are left out, and so cover nothing.
 */
export function toWallPictures(
  { guid, sn, canvasInfoList }: Pick<LedScreenShare, 'guid' | 'sn' | 'canvasInfoList'>,
  layers: readonly LayerRecord[] | undefined,
  palette: Pick<Palette, 'findSourcePicture'>,
): WallPicture[] {
  const pictures = listDrawnLayers(getScreenLayers(guid, layers, [RegionFlag.PGM]))
    .filter(coversWindow)
    .map((layer): Quad => {
      const { colorInfo, general } = layer.source;
      const { place, part } = getShownPicture(layer);
      if (general.sourceType === LayerSourceType.solidColorBKG && colorInfo) return fill(place, toCssColour(colorInfo));
      const source = palette.findSourcePicture(sn, general);
      return showPicture(place, source.picture, mapRect({ from: WHOLE, to: source.part }, part));
    });
  return clip(pictures, getBoundingRect(canvasInfoList.map(getCanvasRect))).map((quad) => ({ ...quad, alpha: ALPHA }));
}
