import { RegionFlag } from '../../../foundation/enums/deviceData';
import { businessLogger } from '../../../foundation/logging/logger';
import { type AssessableLayer, toNumber, toNumbers } from '../layerReading';

/** Layers of a scene that is not on the device yet, such as a preset that is about to be loaded. */
export interface SceneLayerCacheSyncRequest {
  sn: string;
  layers: readonly AssessableLayer[];
  /** By default the given layers become the whole cache. Otherwise they are joined with what is there. */
  replaceAll?: boolean;
  /** By default the changed layers are judged afterwards. */
  assess?: boolean;
  /** "relative" replaces the named layers, "absolute" all of the preview of the named screens. */
  mode?: 'relative' | 'absolute';
  changedLayerIds?: Iterable<unknown>;
  /**
   * The layers that the scene replaces. Name them in a relative load: layers cached from the device carry no `serial`,
   * so nothing else tells that they are replaced.
   */
  removedLayerIds?: Iterable<unknown>;
  targetGuids?: readonly string[];
}

const textOf = (value: unknown) => (value === undefined || value === null ? '' : String(value));

/** Names a layer by its region, screen and number. Empty when one of these is missing. */
export function getLayerCacheSceneSerialKey({ layerIdObj, serial }: AssessableLayer): string {
  const scene = textOf(layerIdObj?.sceneType);
  const number = toNumber(serial);
  if (scene === '' || number === undefined) return '';
  return `${scene}_${textOf(layerIdObj?.screenGuid) || textOf(layerIdObj?.attachScreenId)}_${number}`;
}

export function getLayerCacheIdentity(layer: AssessableLayer): string {
  const id = toNumber(layer.layerId);
  if (id !== undefined) return `id:${id}`;
  const { screenGuid, sceneType, type } = layer.layerIdObj ?? {};
  return `fallback:${textOf(screenGuid)}:${textOf(sceneType)}:${textOf(type)}:${JSON.stringify(layer)}`;
}

/** Puts the layers of a scene among those that a plug-in knows, in place of the ones that the scene replaces. */
export function mergeSceneLayerCache(
  current: readonly AssessableLayer[],
  next: readonly AssessableLayer[],
  request: SceneLayerCacheSyncRequest,
): AssessableLayer[] {
  const { sn, mode, targetGuids = [] } = request;
  const isRelative = mode === 'relative';
  const changedIds = new Set(toNumbers(request.changedLayerIds));
  const idOf = ({ layerId }: AssessableLayer) => toNumber(layerId);
  const removableIds = new Set([
    ...(isRelative ? changedIds : []),
    ...toNumbers(request.removedLayerIds),
    ...toNumbers(next.map(idOf)),
  ]);
  const isChanged = (layer: AssessableLayer) => changedIds.size === 0 || changedIds.has(idOf(layer) ?? Number.NaN);
  const replacedKeys = new Set(
    (isRelative ? request.layers.filter(isChanged) : []).map(getLayerCacheSceneSerialKey).filter(Boolean),
  );
  const isInTarget = ({ layerIdObj }: AssessableLayer) =>
    mode === 'absolute' &&
    layerIdObj?.sceneType === RegionFlag.PVW &&
    targetGuids.some((guid) => String(guid) === textOf(layerIdObj.screenGuid));

  const kept = current.filter(
    (layer) =>
      !removableIds.has(idOf(layer) ?? Number.NaN) &&
      !replacedKeys.has(getLayerCacheSceneSerialKey(layer)) &&
      !isInTarget(layer),
  );
  const merged = [...new Map([...kept, ...next].map((layer) => [getLayerCacheIdentity(layer), layer])).values()];
  businessLogger.info('[资源评估插件][运行时] 场景图层缓存清理', {
    sn,
    mode,
    currentCount: current.length,
    nextCount: next.length,
    keptCount: kept.length,
    mergedCount: merged.length,
    clearedCount: current.length - kept.length,
    changedLayerIds: [...removableIds],
    changedSerialKeys: [...replacedKeys],
    targetGuids,
    targetSceneType: mode === 'absolute' ? RegionFlag.PVW : undefined,
  });
  return merged;
}
