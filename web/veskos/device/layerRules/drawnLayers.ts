// What a picture of a screen shows of its layers, and in which order. The canvas and all small pictures agree on it.
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { SourceReference } from '../../foundation/types/layer';

interface DrawnLayer {
  enable?: OnOff;
  zorder: number;
  layerIdObj: { type: LayerTypeBit };
}

interface PictureLayer {
  layerIdObj: { type: LayerTypeBit };
  source: { general: SourceReference };
}

const { bkg, logo, osd, echo, cut } = LayerTypeBit;

/** The kind counts before the z-order. All other kinds share tier 0. */
const TIERS: Partial<Record<LayerTypeBit, number>> = { [bkg]: -1, [logo]: 1, [osd]: 2 };
const TIER_SIZE = 2 ** 32;

/** The greater one lies in front. */
export const getDrawingOrder = ({ layerIdObj, zorder }: DrawnLayer) =>
  (TIERS[layerIdObj.type] ?? 0) * TIER_SIZE + zorder;

/** An echo layer is the device's own, and no part of a look. A cut layer only shows in its fill layer. */
export const isLayerDrawn = ({ enable, layerIdObj: { type } }: DrawnLayer) =>
  enable !== OnOff.off && type !== echo && type !== cut;

/**
 * False for texts, which have nothing between them, and for an OSD layer whose picture is gone. What lies behind such a
 * layer can be seen.
 */
export const coversWindow = ({ layerIdObj, source }: PictureLayer) =>
  layerIdObj.type !== osd ||
  (source.general.sourceType === LayerSourceType.pictureOSD && source.general.sourceId !== 0);

/** From back to front. */
export const listDrawnLayers = <Layer extends DrawnLayer>(layers: readonly Layer[]): Layer[] =>
  layers.filter(isLayerDrawn).sort((a, b) => getDrawingOrder(a) - getDrawingOrder(b));
