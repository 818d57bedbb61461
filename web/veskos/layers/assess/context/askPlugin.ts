// Asks the assessment plug-in of a device. Nothing feeds a plug-in: before each question it is told what has changed
// since the last one. Nothing here throws. Without a ready plug-in a question is refused with a code, and the caller
// asks the device service instead.
import { isRecord } from '../../../../common/isRecord';
import { AssessResultCode } from '../../../foundation/enums/deviceData';
import { businessLogger } from '../../../foundation/logging/logger';
import {
  readDeviceBaseInfo,
  readDeviceDataLoadList,
  readDeviceLayerList,
  readDeviceScreenList,
  readDeviceXml,
} from '../../../foundation/stores/readDeviceSections';
import { within } from '../../../foundation/utils/within';
import {
  type AssessRequest,
  type AssessResult,
  fillAssessResultLayerIds,
  makeAssessFailure,
  toAssessResult,
  validateAssessRequest,
} from '../assessResult';
import { normalizeAssessLayers, toJudgedLayers } from '../caches/layerCache';
import { isAssessScreen, isMvrScreen } from '../caches/screenCache';
import { type AssessableLayer, getAssessLayerId, isLiveBkgLayer, toNumber } from '../layerReading';
import { AssessPluginRegistry } from '../plugin/AssessPluginRegistry';
import type { ModuleCall, OpenModule } from '../plugin/openModule';
import type { ResourceAssessPlugin } from '../plugin/ResourceAssessPlugin';
import { describeInitPayload, summarizeInitPayload } from './describeInitPayload';
import { buildInitPayload, noteCaches, type ToldCaches, takeNews } from './deviceCaches';
import { readAssessBaseInfo, readDeviceSignature, readInitDataMode } from './deviceFacts';

const LOG_PREFIX = '[资源评估插件][运行时] ';
const NOT_READY_LOG_INTERVAL_MS = 1000;
const LOG_DELAY_MS = 50;
/**
 * How long a failed start of a plug-in is not repeated. To put the whole state of a device together takes too long for
 * every step of a drag.
 */
const INIT_RETRY_MS = 1000;

/**
 * How long a question waits for a module that is taking in the state of its device. While that lasts longer, the service
 * judges.
 */
const START_WAIT_MS = 1000;

const NOTHING_JUDGED = { code: AssessResultCode.success, data: [] };

/** The last time that a module was told the whole state of its device. */
interface Start {
  /** What it can be told only then. When this changes, the module is told everything anew. */
  signature: string;
  atMs: number;
  hasFailed: boolean;
  /** Whether a question has waited for it in vain. No other one does until the module knows its device. */
  isSlow: boolean;
  /** What the module knows since. */
  told: Promise<ToldCaches | undefined>;
}

/** The starts of the modules. Another module of the same device knows nothing of what its predecessor was told. */
const starts = new WeakMap<OpenModule, Start>();

const notReadyLogs = new Map<string, { reason: string; atMs: number }>(); // @owner page

interface ReadyPlugin {
  plugin: ResourceAssessPlugin;
  told: ToldCaches;
}

/**
 * Gives the plug-in of a device once it knows the device. It is told of it now, if the data are there. While that takes
 * longer than a first question can wait, there is none.
 */
export async function findReadyPlugin(sn: string, waitMs = START_WAIT_MS): Promise<ReadyPlugin | undefined> {
  const plugin = AssessPluginRegistry.getInstance().getDevice(sn);
  const module = plugin?.getWasmInstance();
  if (!plugin?.pluginEnable || !module) return logNotReady(sn, 'pluginReady=false');
  const signature = readDeviceSignature(sn);
  let start = starts.get(module);
  if (start?.signature !== signature || (start.hasFailed && Date.now() - start.atMs >= INIT_RETRY_MS)) {
    const description = readDeviceXml(sn);
    if (!readDeviceBaseInfo(sn) || !description) {
      return logNotReady(sn, 'deviceDataReady=false', { dataLoadList: readDeviceDataLoadList(sn) });
    }
    const told = startPlugin(sn, plugin, description);
    const begun: Start = { signature, atMs: Date.now(), hasFailed: false, isSlow: start?.isSlow ?? false, told };
    starts.set(module, begun);
    if (start && start.signature !== signature) {
      log('重置资源评估初始化基线', { sn, reason: 'device-context-signature-changed' });
      log('设备上下文签名变化', { sn, previousSignature: start.signature, signature });
    }
    start = begun;
    void told.then((caches) => Object.assign(begun, caches ? { isSlow: false } : { hasFailed: true }));
  }
  if (start.isSlow) return logNotReady(sn, 'assessInited=false before assess');
  const told = await within(waitMs, start.told);
  start.isSlow = !told && !start.hasFailed;
  // The module may have been told everything anew meanwhile, and what is noted here is then out of date.
  return told && starts.get(module) === start ? { plugin, told } : undefined;
}

/** Says whether the plug-in of a device can be asked at every step of a drag. */
export function isPluginReady(sn: string): boolean {
  const plugin = AssessPluginRegistry.getInstance().getDevice(sn);
  const module = plugin?.pluginEnable ? plugin.getWasmInstance() : null;
  const start = module ? starts.get(module) : undefined;
  return start !== undefined && !start.hasFailed && !start.isSlow;
}

async function startPlugin(
  sn: string,
  plugin: ResourceAssessPlugin,
  description: NonNullable<ReturnType<typeof readDeviceXml>>,
): Promise<ToldCaches | undefined> {
  try {
    const payload = buildInitPayload(sn, description);
    log('initAssessParam payload 构建详情', describeInitPayload(sn, payload, description));
    const cards = findMissingCardModels(sn, payload.subCardConfigs);
    if (readInitDataMode(sn) === 'card' && cards.missingModelIds.length > 0) {
      return logNotReady(sn, 'subCardResourceReady=false', cards);
    }
    const told = noteCaches(sn);
    const parsed = await plugin.ask([], ['initAssessParam', JSON.stringify(payload)]);
    if (!isRecord(parsed) || parsed.code !== AssessResultCode.success) {
      logError('initAssessParam 失败', { sn, parsed });
      return undefined;
    }
    const initPayloadSummary = summarizeInitPayload(payload);
    log('initAssessParam 成功', { sn, initPayload: payload, initPayloadSummary, parsed });
    return told;
  } catch (err) {
    logError('initAssessParam 异常', { sn, err });
    return undefined;
  }
}

/** A plug-in cannot judge without the resources of every card, so the cards without them are named here. */
function findMissingCardModels(sn: string, configs: readonly { ModelId: number }[]) {
  const modelIds = readAssessBaseInfo(sn).subcards.map(({ modelId }) => Number(modelId));
  const expectedModelIds = [...new Set(modelIds.filter((id) => id > 0))];
  const resolvedModelIds = configs.map(({ ModelId }) => ModelId);
  const missingModelIds = expectedModelIds.filter((id) => !resolvedModelIds.includes(id));
  return { expectedModelIds, resolvedModelIds, missingModelIds };
}

const listNews = (sn: string, { told }: ReadyPlugin, scene?: readonly AssessableLayer[]): ModuleCall[] =>
  takeNews(sn, told, scene).map(([text, type]) => ['updateResourceCache', text, type]);

/** Asks whether layers fit among those of their device, or among those of a scene that stands in their place. */
export async function runLayerAssess(
  request: AssessRequest,
  scene?: readonly AssessableLayer[],
): Promise<AssessResult> {
  const { sn, layers, isRecyc = false, isFinalInteractionAssess } = request;
  const check = validateAssessRequest(request);
  if (!check.valid) {
    const { reason } = check;
    if (isFinalInteractionAssess) businessLogger.error('[资源评估插件][LayerAssess] 入参错误', { reason, sn });
    return makeAssessFailure(AssessResultCode.invalidParam, reason);
  }
  try {
    const ready = await findReadyPlugin(sn);
    if (!ready) return makeAssessFailure(AssessResultCode.pluginNotReady, 'plugin not ready');
    const { assessed, missing } = filterLayersByAssessScreen(sn, toJudgedLayers(layers));
    if (assessed.length === 0) {
      return missing.length > 0
        ? makeAssessFailure(AssessResultCode.invalidParam, 'invalid layer screen reference')
        : toAssessResult(NOTHING_JUDGED);
    }
    if (isFinalInteractionAssess) logLater('assessLayerResource 调用前', { sn, isRecyc, layers: assessed });
    const raw = await ready.plugin.assessLayerResource(assessed, isRecyc, listNews(sn, ready, scene));
    // One that has failed may know anything, so next time it is told every cache.
    if (raw === null) ready.told.clear();
    const result = toAssessResult(raw);
    result.data.layers = fillAssessResultLayerIds(result.data.layers, assessed);
    if (isFinalInteractionAssess) logLater('assessLayerResource 调用后', { sn, raw, result });
    return result;
  } catch (err) {
    if (isFinalInteractionAssess) logError('runLayerAssess 异常', { sn, err });
    return makeAssessFailure(AssessResultCode.pluginRuntimeError, 'plugin runtime error');
  }
}

/** Layers that the device does not have yet, such as those of a preset that is about to be loaded. */
export interface Scene {
  sn: string;
  layers: readonly AssessableLayer[];
  /** The layers of the device that the scene replaces. */
  removedLayerIds?: readonly number[];
}

/** Judges a scene among the layers that stay. The next question is about the layers of the device again. */
export function assessScene({ sn, layers, removedLayerIds = [] }: Scene): Promise<AssessResult> {
  const next = toJudgedLayers(layers);
  const replaced = new Set([...removedLayerIds, ...next.map(getAssessLayerId)]);
  const current = normalizeAssessLayers(readDeviceLayerList(sn));
  const staying = current.filter(({ layerId }) => !replaced.has(layerId));
  const counts = { currentCount: current.length, nextCount: next.length, keptCount: staying.length };
  log('场景图层缓存清理', { sn, ...counts, changedLayerIds: [...replaced] });
  return runLayerAssess({ sn, layers: next }, [...staying, ...next]);
}

/** Leaves out the layers of multiviewers, which take no resources, and those whose screen the device does not have. */
function filterLayersByAssessScreen(sn: string, layers: readonly AssessableLayer[]) {
  const screens = readDeviceScreenList(sn);
  const known = toScreenRefs(screens.filter(isAssessScreen));
  const multiviewers = toScreenRefs(screens.filter(isMvrScreen));
  const missing: AssessableLayer[] = [];
  const assessed = layers.filter((layer) => {
    const refs = [toNumber(layer.layerIdObj?.attachScreenId), layer.layerIdObj?.screenGuid || undefined].filter(
      (ref) => ref !== undefined,
    );
    if (refs.some((ref) => multiviewers.has(ref))) return false;
    if (refs.length === 0 || refs.some((ref) => known.has(ref)) || isLiveBkgLayer(layer)) return true;
    missing.push(layer);
    return false;
  });
  return { assessed, missing };
}

const toScreenRefs = (screens: readonly { screenId?: number; guid?: string }[]) =>
  new Set(screens.flatMap(({ screenId, guid }) => [toNumber(screenId), guid || undefined]));

/** Asks how much of its output cards a device uses. `readRegionUsage` reads the answer. */
export async function readSlotResource(sn: string): Promise<unknown> {
  const ready = await findReadyPlugin(sn);
  if (!ready) return undefined;
  const raw = await ready.plugin.getSlotResource(listNews(sn, ready));
  if (raw === null) ready.told.clear();
  return raw;
}

/** A drag asks many times a second, so a repeated reason is logged only now and then. */
function logNotReady(sn: string, reason: string, extra: object = {}): undefined {
  const last = notReadyLogs.get(sn);
  if (last?.reason === reason && Date.now() - last.atMs < NOT_READY_LOG_INTERVAL_MS) return;
  notReadyLogs.set(sn, { reason, atMs: Date.now() });
  log('插件未就绪', { sn, reason, ...extra });
}

function log(text: string, data: object): void {
  businessLogger.info(LOG_PREFIX + text, data);
}

/** Writes a line once the edit's request has left. The caches of a full device take longer to write than to judge. */
function logLater(text: string, data: object): void {
  setTimeout(() => log(text, data), LOG_DELAY_MS);
}

function logError(text: string, data: object): void {
  businessLogger.error(LOG_PREFIX + text, data);
}
