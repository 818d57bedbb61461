import { getChosenSource } from '../../../device/sources/layerSource';
import { LayerTypeBit, RegionFlag } from '../../../foundation/enums/deviceData';
import { businessLogger } from '../../../foundation/logging/logger';
import {
  type AssessableLayer,
  getAssessLayerId,
  getLayerType,
  indexLayersById,
  isCutSwitchedOff,
  isLayerEnabled,
  isLiveBkgLayer,
  type LayersById,
  normalizeAssessLayerIds,
  toNumber,
} from '../layerReading';

/** A kind of layer that only old devices report. */
const OBSOLETE_TYPE = 5;
const NEVER_CACHED: readonly (number | undefined)[] = [OBSOLETE_TYPE, LayerTypeBit.mvr, LayerTypeBit.echo];
const NEVER_ASSESSED: readonly (number | undefined)[] = [LayerTypeBit.bkg, LayerTypeBit.logo];

/** Whether the layers of previews take part. Until this is switched on, every change of a preview passes. @owner page */
let includesPVWSceneLayers = false;

export function setIncludePVWSceneLayersInAssess(include: boolean): void {
  includesPVWSceneLayers = include;
  businessLogger.info('[资源评估插件][运行时] PVW 图层评估开关', { include });
}

/** Says whether a plug-in is told of a layer. A cut layer that shapes nothing takes no resources. */
const isAssessableLayer = (layer: AssessableLayer, deviceLayers: LayersById = new Map()) =>
  !NEVER_CACHED.includes(getLayerType(layer)) &&
  (includesPVWSceneLayers || toNumber(layer.layerIdObj?.sceneType) !== RegionFlag.PVW) &&
  !isCutSwitchedOff(layer, deviceLayers);

/** Keeps the layers that can be judged: those that are shown and take resources. */
const filterAssessLayers = <Layer extends AssessableLayer>(layers: readonly Layer[]): Layer[] =>
  layers.filter(
    (layer) =>
      isAssessableLayer(layer) &&
      (isLiveBkgLayer(layer) || (isLayerEnabled(layer) && !NEVER_ASSESSED.includes(getLayerType(layer)))),
  );

/** Names the chosen source of a layer that comes without it. A plug-in would take the zeros in its place for nothing. */
function withChosenSource<Layer extends AssessableLayer>(layer: Layer): Layer {
  const { general, primary } = layer.source ?? {};
  if (!general || !primary || primary.sourceType) return layer;
  const { sourceId, sourceType } = general;
  return { ...layer, source: { ...layer.source, primary: { sourceId, sourceType } } };
}

/** Brings layers of the page or of a preset to a plug-in, as far as they can be judged. */
export const toJudgedLayers = <Layer extends AssessableLayer>(layers: readonly Layer[]): Layer[] =>
  filterAssessLayers(normalizeAssessLayerIds(layers)).map(withChosenSource);

/** The fields of a layer that a plug-in gets as they are. */
export interface LayerLook {
  crop?: unknown;
  cutout?: { enable?: unknown };
  qualityEnhance?: { enable?: unknown };
  opacity?: unknown;
  border?: unknown;
  shadow?: unknown;
  scale?: unknown;
}

/** Brings a layer into the form in which a plug-in is asked about it. */
export function toAssessLayer(layer: AssessableLayer & LayerLook) {
  const { general, primary } = layer.source ?? {};
  const chosen = getChosenSource({ general, primary });
  return {
    sn: layer.sn,
    layerId: getAssessLayerId(layer),
    general: {
      resource: layer.general?.resource,
      capacity: layer.general?.capacity,
      flipType: layer.general?.flipType,
    },
    source: {
      general: { sourceType: general?.sourceType, sourceId: general?.sourceId },
      primary: {
        sourceType: chosen?.sourceType,
        sourceId: chosen?.sourceId ?? general?.sourceId,
      },
      connectorType: general?.connectorType,
    },
    layerIdObj: layer.layerIdObj,
    enable: layer.enable,
    window: layer.window,
    crop: layer.crop,
    cutout: { enable: layer.cutout?.enable },
    qualityEnhance: { enable: layer.qualityEnhance?.enable },
    opacity: layer.opacity,
    border: layer.border,
    shadow: layer.shadow,
    cutFill: { enable: layer.cutFill?.enable, fillId: layer.fillId, cutId: layer.cutId },
    scale: layer.scale,
  };
}

/** Reduces the layers of a device to what its plug-in reads of them. */
export function normalizeAssessLayers(layers: readonly (AssessableLayer & LayerLook)[]) {
  const byId = indexLayersById(layers);
  return layers.filter((layer) => isAssessableLayer(layer, byId)).map(toAssessLayer);
}
