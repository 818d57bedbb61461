import { clamp } from '../../../common/clamp';
import type { Rectangle, Size } from '../../../common/geometry/shapes';
import type { Field, Range, Unit } from '../../../kit/form/section';
import { RATIO_SCALE } from '../../api/contract/fields';
import { putLayersCrop } from '../../api/endpoints/layers';
import { putSystemAuxiliaryAssessLayersCrop } from '../../api/endpoints/system';
import { describeLayer, section } from '../../device/settings/section';
import { LayerValueGetterKey } from '../../foundation/enums/desk';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { LayerSourceType } from '../../foundation/enums/source';
import { logger } from '../../foundation/logging/logger';
import type { MessageId } from '../../foundation/messages/lookup';
import { CROP_MIN_SIZE } from '../../foundation/tables/canvasLimits';
import type { LayerCrop } from '../../foundation/types/layer';
import type { CropRatios } from '../../foundation/types/source';
import { LayerCropAttrKey } from '../../sync/binding/attributeKeys';
import { checksResources } from '../assess/checkChangedLayers';
import type { EditorLayer } from '../editorTypes';
import { findCroppableSize } from '../lookups/sourceSize';
import { layerSetting } from './layerSetting';

export const cropSetting = layerSetting('crop', {
  send: putLayersCrop,
  tag: DeviceReportTag.layerCropTag,
  check: checksResources('crop', { logContext: 'layer-crop', askService: putSystemAuxiliaryAssessLayersCrop }),
  findObstacle(layer) {
    if (findCroppableSize(layer)) return undefined;
    const isEmpty = layer.source.general.sourceType === LayerSourceType.empty;
    return isEmpty ? 'edit-layer-source-crop-empty' : 'edit-layer-source-crop-msg';
  },
});

const toPixels = (length: number, ratio: number) => Math.round((ratio / RATIO_SCALE) * length);
const toRatio = (length: number, pixels: number) => Math.round((pixels / length) * RATIO_SCALE);

/** Gives the part of a source that a crop shows, in its pixels. A crop without a size was never set, and shows all. */
export function getCropArea({ xRatio, yRatio, widthRatio, heightRatio }: CropRatios, source: Size): Rectangle {
  if (!widthRatio || !heightRatio) return { x: 0, y: 0, width: source.width, height: source.height };
  const width = clamp(toPixels(source.width, widthRatio), CROP_MIN_SIZE, source.width);
  const height = clamp(toPixels(source.height, heightRatio), CROP_MIN_SIZE, source.height);
  return {
    x: Math.min(toPixels(source.width, xRatio), source.width - width),
    y: Math.min(toPixels(source.height, yRatio), source.height - height),
    width,
    height,
  };
}

function sourcePixels(side: keyof Size): Unit<EditorLayer> {
  const lengthOf = (layer: EditorLayer) => findCroppableSize(layer)?.[side] ?? 0;
  return {
    toShown: (ratio, layer) => toPixels(lengthOf(layer), ratio),
    toStored: (pixels, layer) => toRatio(lengthOf(layer) || 1, pixels),
    suffix: 'px',
    step: 1,
  };
}

const relate = (callback: LayerValueGetterKey) => (layer: EditorLayer) => ({
  callback,
  data: { cropData: findCroppableSize(layer) },
});

type CropRules = Pick<Field<EditorLayer, LayerCrop, MessageId>, 'kind' | 'unit' | 'range' | 'complete'>;

/**
 * Makes the cropped part smaller at the far edge when it would leave the source. That happens when two knobs turn at
 * once, each up to a limit that the other has moved.
 */
function fitIntoSource(crop: LayerCrop): LayerCrop {
  const { xRatio, yRatio, widthRatio, heightRatio } = crop;
  return {
    ...crop,
    widthRatio: Math.min(widthRatio, RATIO_SCALE - xRatio),
    heightRatio: Math.min(heightRatio, RATIO_SCALE - yRatio),
  };
}

/**
 * Begins with the whole source on a layer that has not been cropped before. Devices leave out its crop, and a part
 * without any size would take the picture off the screen.
 */
const beginWhole = (crop: LayerCrop): LayerCrop =>
  crop.widthRatio && crop.heightRatio
    ? crop
    : { ...crop, xRatio: 0, yRatio: 0, widthRatio: RATIO_SCALE, heightRatio: RATIO_SCALE };

const toEdge = (side: keyof Size, findRange: (length: number, area: Rectangle) => Partial<Range>): CropRules => ({
  kind: 'slider',
  unit: sourcePixels(side),
  complete: fitIntoSource,
  range(crop, layer) {
    const source = findCroppableSize(layer);
    return source ? findRange(source[side], getCropArea(crop, source)) : { min: 0, max: 0 };
  },
});

/** Makes the field for a corner. It can move until the part meets the far edge. */
const toCorner = (side: keyof Size) =>
  toEdge(side, (length, area) => ({ min: 0, max: toRatio(length, length - area[side]) }));

const toSide = (side: keyof Size, axis: 'x' | 'y') =>
  toEdge(side, (length, area) => ({ min: toRatio(length, CROP_MIN_SIZE), max: toRatio(length, length - area[axis]) }));

/** The section that shows only a part of the source, in pixels of the source. */
export const cropSection = section({
  titleId: 'edit-layer-source-crop',
  setting: cropSetting,
  feature: (layer) => describeLayer(layer, 'Crop'),
  switchPath: 'enable',
  completeSwitch: beginWhole,
  onTurn: (unique, shown) => logger.info(`图层源截取-响应MIDI推送业务值${JSON.stringify({ [unique]: shown })}`),
  fields: [
    {
      path: 'xRatio',
      labelId: 'edit-layer-source-crop-x',
      ...toCorner('width'),
      knob: { unique: LayerCropAttrKey.positionX, related: relate(LayerValueGetterKey.getLayerCropWidth) },
    },
    {
      path: 'yRatio',
      labelId: 'edit-layer-source-crop-y',
      ...toCorner('height'),
      knob: { unique: LayerCropAttrKey.positionY, related: relate(LayerValueGetterKey.getLayerCropHeight) },
    },
    {
      path: 'widthRatio',
      labelId: 'edit-layer-source-crop-w',
      ...toSide('width', 'x'),
      knob: { unique: LayerCropAttrKey.positionWidth, related: relate(LayerValueGetterKey.getLayerCropX) },
    },
    {
      path: 'heightRatio',
      labelId: 'edit-layer-source-crop-h',
      ...toSide('height', 'y'),
      knob: { unique: LayerCropAttrKey.positionHeight, related: relate(LayerValueGetterKey.getLayerCropY) },
    },
  ],
});
