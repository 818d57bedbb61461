// Values that limit each other, such as the place and the size of a layer. When a control moves one of them, the rule
// that its field names gives the new limits of the others.
import { clamp } from '../../../common/clamp';
import type { Rectangle } from '../../../common/geometry/shapes';
import type { BindFieldAttr } from '../../../kit/form/section';
import { clampLinkedPair } from '../../device/geometry/clampLinkedPair';
import { LayerValueGetterKey as Rule } from '../../foundation/enums/desk';
import { LAYER_WINDOW_BOUNDS } from '../../foundation/tables/canvasLimits';
import {
  ChromaKeyAttrKey,
  LayerCropAttrKey as Crop,
  LayerMaskAttrKey as Mask,
  LayerWindowAttrKey as Window,
} from '../binding/attributeKeys';
import { layerHeightRange, layerWidthRange, layerXRange, layerYRange } from './layerRanges';

/**
 * Without `value` a change sets only the upper limit. The rule for a locked shape is the one that
 * also sends values.
 */
export type RelatedChange = Pick<BindFieldAttr, 'unique' | 'max'> & Partial<Pick<BindFieldAttr, 'value'>>;

type Size = Pick<Rectangle, 'width' | 'height'>;

/** What the fields of a layer's place and size hand to their rules. */
export interface PositionData {
  positionData: { screenW: number; screenH: number };
  /** The layer has to stay inside its screen. */
  isAuxLayer: boolean;
  /**
   * Has an effect only together with an `aspectNumber` other than zero.
   */
  isLocked?: boolean;
  /** Width divided by height. */
  aspectNumber?: number;
}

export interface MaskData {
  /**
   * The device's own upper limits. With a window height of 1000, a bottom mask of 700 leaves 1000
   * - 1 - 700 = 299 for the top one, while a bottom mask of 100 would leave 899 and is cut to
   * `Max`, say 500.
   */
  layerMaskXml: Record<'Top' | 'Bottom' | 'Left' | 'Right', { Max: number }>;
  window?: Size;
}

export interface CropData {
  cropData: Size;
}

type Attributes = ReadonlyMap<string, BindFieldAttr>;
type Relate<Data> = (value: number, data: Data, attributes: Attributes) => readonly RelatedChange[];

const relatePosition = (side: 'width' | 'height'): Relate<PositionData> => {
  const [unique, getRange] = side === 'width' ? ([Window.x, layerXRange] as const) : ([Window.y, layerYRange] as const);
  return (value, data, attributes) => {
    // A ratio of zero or none falls through to the plain rule, so the locked one never divides by
    // zero.
    if (data.isLocked && data.aspectNumber) return relateLocked(side, data, attributes);
    const { screenW, screenH } = data.positionData;
    // Only `max` is sent, since the least position depends on the screen and not on the layer's
    // size.
    return [{ unique, max: getRange(value, side === 'width' ? screenW : screenH, data.isAuxLayer).max }];
  };
};

/** While the shape is locked, a new width or height changes all four. */
function relateLocked(
  side: 'width' | 'height',
  { positionData: { screenW, screenH }, isAuxLayer, aspectNumber: ratio = 1 }: PositionData,
  attributes: Attributes,
): readonly RelatedChange[] {
  // The sizes come from this map and not from the moved value, so the map must already hold the
  // new value when the rule runs.
  const [x, y, width, height] = [Window.x, Window.y, Window.width, Window.height].map((key) => attributes.get(key));
  if (!x || !y || !width || !height) return [];
  const { maxw, maxh } = LAYER_WINDOW_BOUNDS;
  const size =
    side === 'width'
      ? { width: width.value, height: Math.round(width.value / ratio) }
      : { width: Math.round(height.value * ratio), height: height.value };
  const fitted = fitLocked(
    side,
    { x: x.value, y: y.value, ...size },
    ratio,
    isAuxLayer ? { width: screenW, height: screenH } : { width: maxw, height: maxh },
  );
  // The moved side goes in first, with the attribute of the other side and the factor that leads
  // from the first to the second. At a ratio of 2, a width of 1820 goes in with 0.5 and belongs to
  // a height of 910.
  if (side === 'width') {
    const { valueOne, valueTwo } = clampLinkedPair(fitted.width, height, 1 / ratio);
    Object.assign(fitted, { width: valueOne, height: valueTwo });
  } else {
    const { valueOne, valueTwo } = clampLinkedPair(fitted.height, width, ratio);
    Object.assign(fitted, { height: valueOne, width: valueTwo });
  }
  // Worked out last, because the limits of the place need the final size. On a 1920 by 1080
  // screen, a confined 1820 by 910 layer at 100, 100 gets 100 and 170 for the place, 1820 and 980
  // for the size.
  return [
    { unique: Window.x, max: layerXRange(fitted.width, screenW, isAuxLayer).max },
    { unique: Window.y, max: layerYRange(fitted.height, screenH, isAuxLayer).max },
    { unique: Window.width, value: fitted.width, max: layerWidthRange(fitted.x, screenW, isAuxLayer).max },
    { unique: Window.height, value: fitted.height, max: layerHeightRange(fitted.y, screenH, isAuxLayer).max },
  ];
}

/** Makes the window small enough for the bounds, first on the side that was moved. */
function fitLocked(side: 'width' | 'height', window: Rectangle, ratio: number, bounds: Size): Rectangle {
  const fitted = { ...window };
  const fitWidth = () => {
    if (fitted.x + fitted.width <= bounds.width) return;
    fitted.width = bounds.width - fitted.x;
    fitted.height = Math.round(fitted.width / ratio);
  };
  const fitHeight = () => {
    if (fitted.y + fitted.height <= bounds.height) return;
    fitted.height = bounds.height - fitted.y;
    fitted.width = Math.round(fitted.height * ratio);
  };
  // The second step starts from the size that the first has left. At 100, 300 with a ratio of 2 on
  // a 1920 by 1080 screen, a width of 1900 becomes 1820 by 910, and then 1560 by 780 because 300 +
  // 910 is too high. Shrinking one side shrinks the other, so the first fit still holds.
  for (const fit of side === 'width' ? [fitWidth, fitHeight] : [fitHeight, fitWidth]) fit();
  return fitted;
}

/** Opposite masks leave at least one row or column of the layer. */
const relateMask =
  (unique: Mask, side: 'width' | 'height', limit: keyof MaskData['layerMaskXml']): Relate<MaskData> =>
  (value, { window, layerMaskXml }, attributes) =>
    window && attributes.has(Window[side])
      ? [{ unique, max: clamp(window[side] - 1 - value, 0, layerMaskXml[limit].Max) }]
      : [];

/**
 * Serves both directions, as place and size share one side of the picture: a width of 1000 out of
 * 1920 leaves 920 for the position, and the reverse.
 */
const relateCrop =
  (unique: Crop, side: 'width' | 'height'): Relate<CropData> =>
  (value, { cropData }) => [{ unique, max: cropData[side] - value }];

/**
 * A key names the attribute that gets the new limit, not the one that moved: a changed width calls
 * `getLayerPositionX`. The mapped type demands an entry for every rule.
 */
const RULES: { readonly [Name in Rule]: Relate<never> } = {
  [Rule.getLayerPositionX]: relatePosition('width'),
  [Rule.getLayerPositionY]: relatePosition('height'),
  [Rule.getLayerPositionWidth]: (value, { positionData, isAuxLayer }: PositionData) => [
    { unique: Window.width, max: layerWidthRange(value, positionData.screenW, isAuxLayer).max },
  ],
  [Rule.getLayerPositionHeight]: (value, { positionData, isAuxLayer }: PositionData) => [
    { unique: Window.height, max: layerHeightRange(value, positionData.screenH, isAuxLayer).max },
  ],
  [Rule.getHueClip]: (value) => [{ unique: ChromaKeyAttrKey.hueClip, max: value }],
  [Rule.getMaskTop]: relateMask(Mask.maskTop, 'height', 'Top'),
  [Rule.getMaskBottom]: relateMask(Mask.maskBottom, 'height', 'Bottom'),
  [Rule.getMaskLeft]: relateMask(Mask.maskLeft, 'width', 'Left'),
  [Rule.getMaskRight]: relateMask(Mask.maskRight, 'width', 'Right'),
  [Rule.getLayerCropX]: relateCrop(Crop.positionX, 'width'),
  [Rule.getLayerCropY]: relateCrop(Crop.positionY, 'height'),
  [Rule.getLayerCropWidth]: relateCrop(Crop.positionWidth, 'width'),
  [Rule.getLayerCropHeight]: relateCrop(Crop.positionHeight, 'height'),
};

/** Gives what follows for the other attributes from the new value of this one. */
export function relateAttributes(moved: BindFieldAttr, attributes: Attributes): readonly RelatedChange[] {
  const { callback, data } = moved.relatedBiz ?? {};
  const relate = RULES[callback as Rule] as Relate<unknown> | undefined;
  // An unknown rule or absent data changes nothing. Even the hue rule, which reads no data, needs
  // some here.
  return relate && data ? relate(moved.value, data, attributes) : [];
}
