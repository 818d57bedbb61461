import { isRecord } from '../../../common/isRecord';
import { AssessResultCode, LayerResourceDisplayState } from '../../foundation/enums/deviceData';
import { ASSESS_RESULT_PRECEDENCE, AssessCheckResult } from '../../foundation/enums/source';
import { type AssessableLayer, getAssessLayerId } from './layerReading';

export interface AssessRequest {
  sn: string;
  layers: readonly AssessableLayer[];
  /** The given layers replace those of their regions, as when a preset is loaded. */
  isRecyc?: boolean;
  /** Marks the last assessment of a gesture, which alone is logged in detail. */
  isFinalInteractionAssess?: boolean;
}

export interface OverLimitInterface {
  interfaceId: number;
}

export interface AssessedLayer {
  layerId?: number;
  state: LayerResourceDisplayState;
  interfaces: OverLimitInterface[];
}

/**
 * The answer to every assessment by a plug-in. Test `code` first: when no assessment could be made, `state` still reads
 * "pass".
 */
export interface AssessResult {
  code: number;
  message: string;
  data: { state: AssessCheckResult; interfaces: OverLimitInterface[]; layers: AssessedLayer[] };
}

export const makeAssessFailure = (code: number, message: string): AssessResult => ({
  code,
  message,
  data: { state: AssessCheckResult.pass, interfaces: [], layers: [] },
});

const recordsOf = (value: unknown) => (Array.isArray(value) ? value : []).filter(isRecord);

/** A plug-in gives one item for each layer, either in a plain list or in groups that share their interfaces. */
function listItems(data: unknown) {
  const entries = recordsOf(data);
  const isGrouped = entries[0] !== undefined && 'layerResourceItem' in entries[0];
  return isGrouped ? entries.flatMap(({ layerResourceItem }) => recordsOf(layerResourceItem)) : entries;
}

export function getAssessOverallState(data: unknown): AssessCheckResult {
  const states = listItems(data).map(({ state }) => state);
  if (states.length > 0) {
    return ASSESS_RESULT_PRECEDENCE.find((state) => states.includes(state)) ?? AssessCheckResult.pass;
  }
  return isRecord(data) && typeof data.state === 'number' ? data.state : AssessCheckResult.pass;
}

const toInterfaces = (value: unknown): OverLimitInterface[] =>
  recordsOf(value).flatMap(({ interfaceId }) => (typeof interfaceId === 'number' ? [{ interfaceId }] : []));

const isOverLimit = ({ state }: Record<string, unknown>) =>
  ASSESS_RESULT_PRECEDENCE.includes(state as AssessCheckResult);

/** Lists the interfaces of entries over a limit. An id that several entries name comes as often as they name it. */
export function getResourceOverInterfaceIds(assessed: unknown): number[] {
  return recordsOf(assessed)
    .filter((entry) =>
      (Array.isArray(entry.layerResourceItem) ? recordsOf(entry.layerResourceItem) : [entry]).some(isOverLimit),
    )
    .flatMap(({ interfaces }) => toInterfaces(interfaces))
    .map(({ interfaceId }) => interfaceId);
}

export const collectOverLimitInterfaces = (data: unknown): OverLimitInterface[] =>
  [...new Set(getResourceOverInterfaceIds(data))].map((interfaceId) => ({ interfaceId }));

export function toLayerDisplayState(state: unknown, needResource: unknown): LayerResourceDisplayState {
  const { haveResource, noResource, noLayerNumber, null: none } = LayerResourceDisplayState;
  if (needResource) return state === AssessCheckResult.pass ? haveResource : noResource;
  return state === AssessCheckResult.countOverLimit ? noLayerNumber : none;
}

export const toAssessLayerStates = (data: unknown): AssessedLayer[] =>
  listItems(data).map((item) => ({
    layerId: getAssessLayerId(item),
    state: toLayerDisplayState(item.state, item.needResource),
    interfaces: toInterfaces(item.interfaces),
  }));

/** Brings what a plug-in answered into one form. A plug-in that failed answers null. */
export function toAssessResult(answer: unknown): AssessResult {
  if (!isRecord(answer)) {
    return makeAssessFailure(AssessResultCode.pluginRuntimeError, 'plugin returned empty result');
  }
  const { code, data } = answer;
  if (code !== AssessResultCode.success) {
    return makeAssessFailure(
      typeof code === 'number' ? code : AssessResultCode.pluginRuntimeError,
      'plugin call failed',
    );
  }
  const state = getAssessOverallState(data);
  const interfaces = state === AssessCheckResult.pass ? [] : collectOverLimitInterfaces(data);
  return { code, message: 'ok', data: { state, interfaces, layers: toAssessLayerStates(data) } };
}

/** Gives each judged layer without an id that of the layer at the same place of the request. */
export const fillAssessResultLayerIds = (
  judged: readonly AssessedLayer[],
  asked: readonly AssessableLayer[],
): AssessedLayer[] =>
  judged.map((layer, place) => ({ ...layer, layerId: layer.layerId ?? getAssessLayerId(asked[place] ?? {}) }));

/** Says what is wrong with a request before a plug-in is asked. */
export function validateAssessRequest(request: unknown): { valid: true } | { valid: false; reason: string } {
  if (!isRecord(request)) return { valid: false, reason: 'payload required' };
  if (typeof request.sn !== 'string' || request.sn === '') return { valid: false, reason: 'sn required' };
  if (!Array.isArray(request.layers)) return { valid: false, reason: 'layers must be an array' };
  return { valid: true };
}
