import type { ScreenControlMode } from '../../foundation/enums/device';
import { LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import type { LayerRecord } from '../../foundation/types/layer';

/** The name of a layer among those of several devices. */
export interface LayerKey {
  layerId: number;
  sn: string;
}

export interface LayerOnScreen {
  layerIdObj: Pick<LayerRecord['layerIdObj'], 'screenGuid' | 'sceneType'>;
  /**
   * The way of driving an LED screen for which this layer was made. Such a screen has separate layers for each way, and
   * a layer without this field belongs to all.
   */
  screenMode?: ScreenControlMode;
}

type TypedLayer = { layerIdObj: { type: LayerTypeBit } };

export const findLayer = <Layer extends LayerKey>(layers: readonly Layer[], { layerId, sn }: LayerKey) =>
  layers.find((layer) => layer.layerId === layerId && layer.sn === sn);

export const filterLayersById = <Layer extends LayerKey>(keys: readonly DeviceKey[], layers: readonly Layer[]) =>
  layers.filter((layer) => keys.some(({ id, sn }) => layer.layerId === id && layer.sn === sn));

export function getScreenLayers<Layer extends LayerOnScreen>(
  guid: string | undefined,
  layers: readonly Layer[] | undefined,
  sceneTypes: readonly (RegionFlag | undefined)[] = [RegionFlag.PVW, RegionFlag.PGM],
  screenMode?: ScreenControlMode,
): Layer[] {
  if (!guid || !layers) return [];
  return layers.filter(
    (layer) =>
      layer.layerIdObj.screenGuid === guid &&
      sceneTypes.includes(layer.layerIdObj.sceneType) &&
      (screenMode === undefined || (layer.screenMode ?? screenMode) === screenMode),
  );
}

/**
 * Lists the layers to delete when the preview or the programme of a screen is cleared. A missing guid is reported, and
 * the result is then undefined.
 */
export function getLayerClearList(
  layers: readonly (LayerOnScreen & Partial<LayerKey>)[] | undefined,
  { guid, sceneType }: { guid?: string; sceneType?: RegionFlag },
  screenMode: ScreenControlMode | undefined,
  report: (text: string) => void,
): LayerKey[] | undefined {
  if (!guid) {
    report('图层清除,图层guid缺失');
    return undefined;
  }
  return getScreenLayers(guid, layers, [sceneType], screenMode).flatMap(({ layerId, sn }) =>
    typeof layerId === 'number' && sn ? [{ layerId, sn }] : [],
  );
}

const VIDEO_LAYER_TYPES: readonly LayerTypeBit[] = [
  LayerTypeBit.normal,
  LayerTypeBit.aux,
  LayerTypeBit.fill,
  LayerTypeBit.mvr,
];

/** Whether a layer shows video, unlike backgrounds, logos and texts. */
export const isVideoLayer = ({ layerIdObj }: TypedLayer) => VIDEO_LAYER_TYPES.includes(layerIdObj.type);

export const isBackgroundLayer = ({ layerIdObj }: TypedLayer) => layerIdObj.type === LayerTypeBit.bkg;

export const isLogoLayer = ({ layerIdObj }: TypedLayer) => layerIdObj.type === LayerTypeBit.logo;

export const findScreenLogoLayer = <Layer extends LayerOnScreen & TypedLayer & { enable?: OnOff }>(
  layers: readonly Layer[],
  guid: string,
  sceneType: RegionFlag,
) => getScreenLayers(guid, layers, [sceneType]).find((layer) => isLogoLayer(layer) && layer.enable !== OnOff.off);

export const hasLogoOrLockedLayer = (layers: readonly (TypedLayer & { isLock?: OnOff })[]) =>
  layers.some((layer) => isLogoLayer(layer) || layer.isLock === OnOff.on);
