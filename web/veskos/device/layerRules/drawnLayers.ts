// What a picture of a screen shows of its layers, and in which order. The canvas and all small pictures agree on it.
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';

interface DrawnLayer {
  enable?: OnOff;
  zorder: number;
  layerIdObj: { type: LayerTypeBit };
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

/** From back to front. */
export const listDrawnLayers = <Layer extends DrawnLayer>(layers: readonly Layer[]): Layer[] =>
  layers.filter(isLayerDrawn).sort((a, b) => getDrawingOrder(a) - getDrawingOrder(b));
