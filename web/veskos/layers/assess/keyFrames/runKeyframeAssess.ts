import { lacksResources } from '../../../device/layerRules/drawnLayers';
import { AssessResultCode } from '../../../foundation/enums/deviceData';
import { type AssessLayerInfo, toLayerInfo } from '../layerReading';
import { collectKeyframeCandidates, type KeyframeAssessRequest, type KeyframeCandidate } from './keyframeCandidates';
import { buildKeyframeSideLayers } from './travellingLayers';

export interface KeyframeAssessOutcome {
  /** Whether the layers that are left fit. */
  success: boolean;
  /** The layers that travel. */
  passLayers: AssessLayerInfo[];
  /** The layers that cannot travel. They fade like all others. */
  notResourceLayers: AssessLayerInfo[];
  matchedPvwToPgmLayerMap: Record<string, number>;
}

/**
 * Judges the active candidates together, in the preview and for a take also on air. Gives those that fit, or nothing
 * where the plug-in has failed.
 */
async function findFitting(
  request: KeyframeAssessRequest,
  active: readonly KeyframeCandidate[],
  all: readonly KeyframeCandidate[],
): Promise<readonly KeyframeCandidate[] | undefined> {
  const { sn, mode, assessLayer } = request;
  let fitting = active;
  for (const side of mode === 'take' ? (['pvw', 'pgm'] as const) : (['pvw'] as const)) {
    if (fitting.length === 0) break;
    const { layers, candidateLayerIdsByKey } = buildKeyframeSideLayers(request, fitting, all, side);
    const { code, data } = await assessLayer({ sn, layers, isRecyc: mode === 'preset' });
    if (code !== AssessResultCode.success) return undefined;
    const lacking = data.layers.filter(({ state }) => lacksResources({ general: { resource: state } }));
    const lacks = (ids: ReadonlySet<number> | undefined) =>
      lacking.some(({ layerId }) => layerId !== undefined && ids?.has(layerId));
    fitting = fitting.filter(({ key }) => !lacks(candidateLayerIdsByKey.get(key)));
  }
  return fitting;
}

/**
 * Finds the layers that can travel during a switch. Those that lack resources are given up, one trial after another,
 * until the others fit.
 */
export async function runKeyframeAssess(payload: KeyframeAssessRequest): Promise<KeyframeAssessOutcome> {
  const { candidates, matchedPvwToPgmLayerMap, staticRejected } = collectKeyframeCandidates(payload);
  const rejected = new Map<number, AssessLayerInfo>();
  const reject = (infos: readonly AssessLayerInfo[]) => {
    for (const info of infos) if (info.layerId !== undefined) rejected.set(info.layerId, info);
  };
  const end = (success: boolean, passed: readonly KeyframeCandidate[] = []): KeyframeAssessOutcome => ({
    success,
    passLayers: passed.map(({ assessLayer }) => toLayerInfo(assessLayer)),
    notResourceLayers: [...rejected.values()],
    matchedPvwToPgmLayerMap,
  });

  reject(staticRejected);
  if (candidates.length === 0) return end(rejected.size === 0);

  // Every trial either ends the search or gives up a candidate.
  let active: readonly KeyframeCandidate[] = candidates;
  while (active.length > 0) {
    const fitting = await findFitting(payload, active, candidates);
    if (!fitting) return end(false);
    if (fitting.length === active.length) return end(true, fitting);
    reject(active.filter((one) => !fitting.includes(one)).map(({ assessLayer }) => toLayerInfo(assessLayer)));
    active = fitting;
  }
  return end(false);
}
