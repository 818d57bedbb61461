import { clamp } from '../../../common/clamp';
import { readPath, withPath } from '../../../kit/form/paths';
import { putLayersImageQuality } from '../../api/endpoints/layers';
import type { Description } from '../../device/utils/xml/readers';
import type { LayerTypeBit } from '../../foundation/enums/deviceData';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import type { LayerImageQuality, LayerRecord } from '../../foundation/types/layer';
import { layerSetting } from './layerSetting';

/** The colour adjustments of layers as a setting. */
export const layerImageQualitySetting = layerSetting('imageQuality', {
  send: putLayersImageQuality,
  tag: DeviceReportTag.layerImageQualityTag,
});

/** Gives what a device says of each type that occurs among the layers. */
export function getLayerTypeXmlList(
  description: Description,
  layers: readonly { layerIdObj?: { type?: LayerTypeBit } }[] = [],
) {
  const types = new Set(layers.flatMap(({ layerIdObj }) => layerIdObj?.type ?? []));
  return [...types].map((layerType) => ({
    layerType,
    layerXmlObj: description?.layer(String(layerType)) ?? undefined,
  }));
}

interface FeatureRange {
  Min?: number;
  Max?: number;
  Value?: number;
}

interface ChannelRanges {
  R?: FeatureRange;
  G?: FeatureRange;
  B?: FeatureRange;
  Coefficient?: FeatureRange;
}

/** The element `ImageQuality` of a description. */
export interface ImageQualityFeature {
  Support?: number;
  Contrast?: ChannelRanges;
  Brightness?: ChannelRanges;
  Hue?: FeatureRange;
  Saturation?: FeatureRange;
}

const CHANNELS = ['R', 'G', 'B', 'Coefficient'];
const RANGE_PATHS = [
  ...['Contrast', 'Brightness'].flatMap((name) => CHANNELS.map((channel) => `${name}.${channel}`)),
  'Hue',
  'Saturation',
];

/** Gives what several devices or types of layers have in common: each range holds what all of them allow. */
export function mergeImageQualityFeatures(features: readonly ImageQualityFeature[]): ImageQualityFeature | undefined {
  const [first, ...others] = features;
  if (!first || others.length === 0) return first && structuredClone(first);
  const Support = features.every((feature) => feature.Support) ? OnOff.on : OnOff.off;
  return RANGE_PATHS.reduce(
    (merged, path) => {
      const ranges = features.flatMap((feature) => (readPath(feature, path) as FeatureRange | undefined) ?? []);
      return ranges.length > 0 ? withPath(merged, path, intersect(ranges)) : merged;
    },
    { ...structuredClone(first), Support },
  );
}

function intersect(ranges: readonly FeatureRange[]): FeatureRange {
  const Min = Math.max(...ranges.map((range) => range.Min ?? Number.NEGATIVE_INFINITY));
  const Max = Math.min(...ranges.map((range) => range.Max ?? Number.POSITIVE_INFINITY));
  const value = ranges[0]?.Value;
  return {
    ...ranges[0],
    ...(Number.isFinite(Min) && { Min }),
    ...(Number.isFinite(Max) && { Max }),
    ...(value !== undefined && Min <= Max && { Value: clamp(value, Min, Max) }),
  };
}

/** A change of the adjustments. The other channels and values of each layer stay. */
export type ImageQualityChange = {
  [Name in keyof LayerImageQuality]?: LayerImageQuality[Name] extends number
    ? number
    : Partial<LayerImageQuality[Name]>;
};

/** Gives the request that changes the adjustments of these layers, and the layers as they are after it. */
export function buildLayerImageQualityRequest<Layer extends Partial<Pick<LayerRecord, 'layerId' | 'imageQuality'>>>(
  layers: readonly Layer[] = [],
  change: ImageQualityChange = {},
) {
  const changedLayers = layers
    .filter(({ layerId }) => Number.isInteger(layerId) && Number(layerId) >= 0)
    .map((layer) => ({ ...layer, imageQuality: mergeImageQualityChange(layer.imageQuality, change) }));
  const requestParams = changedLayers.map(({ layerId, imageQuality }) => ({ layerId: Number(layerId), imageQuality }));
  return { requestParams, changedLayers };
}

export const mergeImageQualityChange = (
  old: Partial<LayerImageQuality> = {},
  { contrast, brightness, ...numbers }: ImageQualityChange,
) =>
  ({
    ...old,
    ...numbers,
    ...(contrast && { contrast: { ...old.contrast, ...contrast } }),
    ...(brightness && { brightness: { ...old.brightness, ...brightness } }),
  }) as LayerImageQuality;
