// Decides what a picture of a screen shows of its layers, and in which order. All pictures of screens agree on it.
import { LayerResourceDisplayState, LayerTypeBit } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { LayerGeneral, SourceReference } from '../../foundation/types/layer';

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

/** The kinds of layers that lie behind or in front of others, whatever their z-order. All other kinds share tier 0. */
const TIERS: Partial<Record<LayerTypeBit, number>> = { [bkg]: -1, [logo]: 1, [osd]: 2 };
const TIER_SIZE = 2 ** 32;

/** Gives the place of a layer in the stack. A greater one lies in front. */
export const getDrawingOrder = ({ layerIdObj, zorder }: DrawnLayer) =>
  (TIERS[layerIdObj.type] ?? 0) * TIER_SIZE + zorder;

/** Whether a layer is drawn. An echo layer is no part of a look, and a cut layer only shows in its fill layer. */
export const isLayerDrawn = ({ enable, layerIdObj: { type } }: DrawnLayer) =>
  enable !== OnOff.off && type !== echo && type !== cut;

/** Whether a layer stays dark because its device cannot show it. */
export const lacksResources = ({ general }: { general: Pick<LayerGeneral, 'resource'> }) =>
  general.resource === LayerResourceDisplayState.noResource ||
  general.resource === LayerResourceDisplayState.noLayerNumber;

/**
 * Whether a layer hides what lies behind it. Texts do not, because there is nothing between them, nor does an OSD layer
 * whose picture is gone.
 */
export const coversWindow = ({ layerIdObj, source }: PictureLayer) =>
  layerIdObj.type !== osd ||
  (source.general.sourceType === LayerSourceType.pictureOSD && source.general.sourceId !== 0);

/** Lists the layers that are drawn, from back to front. */
export const listDrawnLayers = <Layer extends DrawnLayer>(layers: readonly Layer[]): Layer[] =>
  layers.filter(isLayerDrawn).sort((a, b) => getDrawingOrder(a) - getDrawingOrder(b));
