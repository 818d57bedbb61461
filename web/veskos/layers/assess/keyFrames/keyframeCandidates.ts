import type { AssessRequest, AssessResult } from '../assessResult';
import type { AssessableScreen } from '../caches/screenCache';
import {
  type AssessableLayer,
  type AssessLayerInfo,
  getCutFillPairLayers,
  getLayerNumericId,
  getLayerPairingKey,
  getLayerPlaceKey,
  getLayerSerial,
  hasEmptySource,
  hasInvalidCutSource,
  hasPgmOrBkgSource,
  hasStaticSource,
  indexLayersById,
  isCutSwitchedOff,
  isKeyframeEnabled,
  isLayerEnabled,
  type LayersById,
  resolveCutFillLayer,
  supportsKeyframe,
  toLayerInfo,
  toNumbers,
} from '../layerReading';

export interface KeyframeAssessRequest {
  sn: string;
  /** A take also shows the layers on air while they travel, so both sides are judged. */
  mode: 'take' | 'preset';
  pvwLayers: readonly AssessableLayer[];
  pgmLayers: readonly AssessableLayer[];
  /** The layers that can travel. Without any, all can. */
  changedLayerIds?: Iterable<unknown>;
  screenList: readonly AssessableScreen[];
  assessLayer: (request: AssessRequest) => Promise<AssessResult>;
  isScreenVPUEnabled?: (screen: AssessableScreen) => boolean;
  isLayerSupportKeyframe?: (layer: AssessableLayer) => boolean | undefined;
}

/** A layer of the preview that may travel from the window of its partner on air. */
export interface KeyframeCandidate {
  key: string;
  /** The layer that is judged: for a cut layer its fill layer. */
  assessLayer: AssessableLayer;
  pairLayers: AssessableLayer[];
  pgmPairLayers: AssessableLayer[];
}

export type ScreensByKey = ReadonlyMap<string, AssessableScreen>;

/** Layers name their screen by guid and id, or by the guid alone. */
export const indexScreensByKey = (screens: readonly AssessableScreen[]): ScreensByKey =>
  new Map(
    screens.flatMap((screen) => {
      const guid = screen.guid ?? '';
      const ids = toNumbers([screen.screenId, screen.screenIdObj?.id]);
      return [...ids, ''].map((id) => [`${guid}_${id}`, screen] as const);
    }),
  );

export const findLayerScreen = (layer: AssessableLayer, screens: ScreensByKey): AssessableScreen | undefined => {
  const guid = layer.layerIdObj?.screenGuid;
  return screens.get(getLayerPlaceKey(layer)) ?? (guid ? screens.get(`${guid}_`) : undefined);
};

const indexPgmLayersByPairingKey = (layers: readonly AssessableLayer[], byId: LayersById) =>
  new Map(
    layers
      .filter((layer) => getLayerSerial(layer) && !hasEmptySource(layer) && !isCutSwitchedOff(layer, byId))
      .map((layer) => [getLayerPairingKey(layer), layer]),
  );

/** Pairs the layers of the preview with those on air, and finds the pairs that may travel. */
export function collectKeyframeCandidates(request: KeyframeAssessRequest) {
  const { mode, pvwLayers, pgmLayers } = request;
  const pvwById = indexLayersById(pvwLayers);
  const pgmById = indexLayersById(pgmLayers);
  const pgmByPairingKey = indexPgmLayersByPairingKey(pgmLayers, pgmById);
  const screens = indexScreensByKey(request.screenList);
  const changed = new Set(toNumbers(request.changedLayerIds));

  const candidates = new Map<string, KeyframeCandidate>();
  const matchedPvwToPgmLayerMap: Record<string, number> = {};
  const staticRejected: AssessLayerInfo[] = [];

  const mayTravel = (layer: AssessableLayer) => {
    const screen = findLayerScreen(layer, screens);
    return (
      isKeyframeEnabled(layer) &&
      !(screen && request.isScreenVPUEnabled?.(screen)) &&
      supportsKeyframe(layer, request.isLayerSupportKeyframe)
    );
  };

  for (const pvwLayer of pvwLayers) {
    const id = getLayerNumericId(pvwLayer);
    if (changed.size > 0 && (id === undefined || !changed.has(id))) continue;
    const pgmLayer = getLayerSerial(pvwLayer) ? pgmByPairingKey.get(getLayerPairingKey(pvwLayer)) : undefined;
    const pgmId = pgmLayer && getLayerNumericId(pgmLayer);
    if (!pgmLayer || pgmId === undefined) continue;
    if (id !== undefined) matchedPvwToPgmLayerMap[id] = pgmId;

    const assessLayer = resolveCutFillLayer(pvwLayer, pvwById);
    if (!isLayerEnabled(pvwLayer) || !mayTravel(assessLayer)) continue;

    const pairLayers = getCutFillPairLayers(assessLayer, pvwById);
    const pgmPairLayers = getCutFillPairLayers(resolveCutFillLayer(pgmLayer, pgmById), pgmById);
    if (hasInvalidCutSource(pairLayers) || hasInvalidCutSource(pgmPairLayers)) continue;
    if (mode === 'take' && [...pairLayers, ...pgmPairLayers].some(hasPgmOrBkgSource)) continue;
    if (pairLayers.some(hasStaticSource)) {
      staticRejected.push(toLayerInfo(assessLayer));
      continue;
    }

    const assessId = getLayerNumericId(assessLayer);
    const key = String(assessId);
    if (assessId === undefined || candidates.has(key)) continue;
    candidates.set(key, { key, assessLayer, pairLayers, pgmPairLayers });
  }
  return { candidates: [...candidates.values()], matchedPvwToPgmLayerMap, staticRejected };
}
