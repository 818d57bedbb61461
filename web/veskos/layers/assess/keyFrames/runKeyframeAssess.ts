import { lacksResources } from '../../../device/layerRules/drawnLayers';
import { AssessResultCode } from '../../../foundation/enums/deviceData';
import type { AssessRequest, AssessResult } from '../assessResult';
import { type AssessLayerInfo, toLayerInfo } from '../layerReading';
import { collectKeyframeCandidates, type KeyframeAssessRequest, type KeyframeCandidate } from './keyframeCandidates';
import { buildKeyframeSideLayers, type KeyframeSide } from './travellingLayers';

export interface KeyframeAssessOutcome {
  /** Whether the layers that are left fit. */
  success: boolean;
  /** The layers that travel. */
  passLayers: AssessLayerInfo[];
  /** The layers that cannot travel. They fade like all others. */
  notResourceLayers: AssessLayerInfo[];
  matchedPvwToPgmLayerMap: Record<string, number>;
}

interface Trial {
  payload: KeyframeAssessRequest;
  activeCandidates: readonly KeyframeCandidate[];
  allCandidates: readonly KeyframeCandidate[];
}

function candidatePasses(
  { key }: KeyframeCandidate,
  idsByKey: ReadonlyMap<string, ReadonlySet<number>>,
  { code, data }: AssessResult,
): boolean {
  if (code !== AssessResultCode.success) return false;
  const ids = idsByKey.get(key);
  return !data.layers.some(
    ({ layerId, state }) =>
      layerId !== undefined && ids?.has(layerId) && lacksResources({ general: { resource: state } }),
  );
}

export async function assessKeyframeSide({
  payload,
  activeCandidates,
  allCandidates,
  side,
}: Trial & { side: KeyframeSide }) {
  const built = buildKeyframeSideLayers(payload, activeCandidates, allCandidates, side);
  const assessPayload: AssessRequest = { sn: payload.sn, layers: built.layers, isRecyc: payload.mode === 'preset' };
  const result = await payload.assessLayer(assessPayload);
  if (result.code !== AssessResultCode.success) return { success: false } as const;
  return { success: true, result, assessPayload, ...built } as const;
}

/** Judges the active candidates together, in the preview and for a take also on air. */
export async function assessKeyframeTrial(trial: Trial) {
  const failed: KeyframeCandidate[] = [];
  let passed = trial.activeCandidates;
  for (const side of trial.payload.mode === 'take' ? (['pvw', 'pgm'] as const) : (['pvw'] as const)) {
    if (side === 'pgm' && passed.length === 0) break;
    const judged = await assessKeyframeSide({ ...trial, activeCandidates: passed, side });
    if (!judged.success) return { pluginFailed: true, passed: [], failed: [] };
    const passes = (one: KeyframeCandidate) => candidatePasses(one, judged.candidateLayerIdsByKey, judged.result);
    failed.push(...passed.filter((one) => !passes(one)));
    passed = passed.filter(passes);
  }
  return { pluginFailed: false, passed, failed };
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
    const trial = await assessKeyframeTrial({ payload, activeCandidates: active, allCandidates: candidates });
    if (trial.pluginFailed) return end(false);
    if (trial.failed.length === 0) return end(true, trial.passed);
    reject(trial.failed.map(({ assessLayer }) => toLayerInfo(assessLayer)));
    active = trial.passed;
  }
  return end(false);
}
