import type { Size } from '../../../common/geometry/shapes';
import type { Field } from '../../../kit/form/section';
import { RATIO_SCALE } from '../../api/contract/fields';
import { putLayersMask } from '../../api/endpoints/layers';
import { describeLayer, section } from '../../device/settings/section';
import { LayerValueGetterKey } from '../../foundation/enums/desk';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import type { MessageId } from '../../foundation/messages/lookup';
import type { LayerMask, MaskEdge } from '../../foundation/types/layer';
import { LayerMaskAttrKey } from '../../sync/binding/attributeKeys';
import type { MaskData } from '../../sync/knobs/relatedAttributes';
import type { EditorLayer } from '../editorTypes';
import { layerSetting } from './layerSetting';
import { physicalLength } from './physicalLength';

const MASKLESS_LAYER_TYPES: readonly LayerTypeBit[] = [LayerTypeBit.bkg, LayerTypeBit.logo, LayerTypeBit.osd];

/** The edges in the order in which they are shown. */
export const MASK_SIDES: readonly MaskEdge[] = ['top', 'buttom', 'left', 'right'];

interface Edge {
  labelId: MessageId;
  feature: 'Top' | 'Bottom' | 'Left' | 'Right';
  opposite: MaskEdge;
  side: keyof Size;
  unique: LayerMaskAttrKey;
  /** The rule that limits the opposite edge. */
  rule: LayerValueGetterKey;
}

const { getMaskTop, getMaskBottom, getMaskLeft, getMaskRight } = LayerValueGetterKey;
const { maskTop, maskBottom, maskLeft, maskRight } = LayerMaskAttrKey;

const EDGES: Readonly<Record<MaskEdge, Edge>> = {
  top: {
    labelId: 'layer-attr-mask-up',
    feature: 'Top',
    opposite: 'buttom',
    side: 'height',
    unique: maskTop,
    rule: getMaskBottom,
  },
  buttom: {
    labelId: 'layer-attr-mask-down',
    feature: 'Bottom',
    opposite: 'top',
    side: 'height',
    unique: maskBottom,
    rule: getMaskTop,
  },
  left: {
    labelId: 'layer-attr-mask-left',
    feature: 'Left',
    opposite: 'right',
    side: 'width',
    unique: maskLeft,
    rule: getMaskRight,
  },
  right: {
    labelId: 'layer-attr-mask-right',
    feature: 'Right',
    opposite: 'left',
    side: 'width',
    unique: maskRight,
    rule: getMaskLeft,
  },
};

export const maskSetting = layerSetting('mask', {
  send: putLayersMask,
  tag: DeviceReportTag.layerMaskTag,
  findObstacle: ({ layerIdObj }) => (MASKLESS_LAYER_TYPES.includes(layerIdObj.type) ? 'msg-mask' : undefined),
});

const describeMask = (layer: EditorLayer) => describeLayer(layer, 'Mask');

/**
 * Reads what limits the edges, in the units of the fields: a desk's control knows no others. An edge without a limit of
 * its own may reach as far as the layer does.
 */
function readMaskData(layer: EditorLayer): MaskData {
  const mask = describeMask(layer);
  const { width, height } = layer.window;
  const toShown = (side: keyof Size, pixels: number) => physicalLength(side).toShown(pixels, layer);
  const limit = (name: Edge['feature'], side: keyof Size) => ({
    Max: toShown(side, mask?.number(`${name}.Max`) ?? layer.window[side]),
  });
  return {
    layerMaskXml: {
      Top: limit('Top', 'height'),
      Bottom: limit('Bottom', 'height'),
      Left: limit('Left', 'width'),
      Right: limit('Right', 'width'),
    },
    window: { width: toShown('width', width), height: toShown('height', height) },
  };
}

function toField(edge: MaskEdge): Field<EditorLayer, LayerMask, MessageId> {
  const { labelId, feature, opposite, side, unique, rule } = EDGES[edge];
  /** How far the edge may reach. One row or column of the picture always stays. */
  const findMost = (mask: LayerMask, { window }: EditorLayer) => Math.max(window[side] - 1 - mask[opposite], 0);
  return {
    kind: 'slider',
    path: edge,
    labelId,
    feature,
    range: (mask, layer) => ({ min: 0, max: findMost(mask, layer) }),
    unit: physicalLength(side),
    // Two faders that move at once may each go up to a limit that the other has moved.
    complete(mask, layer) {
      const length = Math.min(mask[edge], findMost(mask, layer));
      return { ...mask, [edge]: length, [`${edge}Ratio`]: Math.round((length / layer.window[side]) * RATIO_SCALE) };
    },
    knob: { unique, related: (layer) => ({ callback: rule, data: readMaskData(layer) }) },
  };
}

/** The section that hides the edges of layers. */
export const maskSection = section({
  titleId: 'layer-attr-mask',
  setting: maskSetting,
  feature: describeMask,
  switchPath: 'enable',
  fields: MASK_SIDES.map(toField),
});
