// Asks the assessment plug-in of a device. Nothing feeds a plug-in: before each question it is told what has changed
// since the last one. Nothing here throws. Without a ready plug-in a question is refused with a code, and the caller
// asks the device service instead.
import { isRecord } from '../../../../common/isRecord';
import { AssessResultCode } from '../../../foundation/enums/deviceData';
import { businessLogger } from '../../../foundation/logging/logger';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import {
  readDeviceBaseInfo,
  readDeviceDataLoadList,
  readDeviceLayerList,
  readDeviceScreenList,
  readDeviceXml,
} from '../../../foundation/stores/readDeviceSections';
import {
  type AssessRequest,
  type AssessResult,
  fillAssessResultLayerIds,
  makeAssessFailure,
  toAssessResult,
} from '../assessResult';
import { normalizeAssessLayers, toJudgedLayers } from '../caches/layerCache';
import { isAssessScreen, isMvrScreen } from '../caches/screenCache';
import { type AssessableLayer, isLiveBkgLayer, toNumber, toNumbers } from '../layerReading';
import { AssessPluginRegistry } from '../plugin/AssessPluginRegistry';
import type { ResourceAssessPlugin, WasmPluginInstance } from '../plugin/ResourceAssessPlugin';
import { describeInitPayload, summarizeInitPayload } from './describeInitPayload';
import { buildInitPayload, noteCaches, type ToldCaches, takeNews } from './deviceCaches';
import { readAssessBaseInfo, readCardName, readDeviceSignature, readInitDataMode } from './deviceFacts';
import { mergeSceneLayerCache, readCacheParam, type SceneLayerCacheSyncRequest } from './sceneLayerCache';
import {
  buildScreenResourceInfo,
  type ScreenResourceDisplayRequest,
  type ScreenResourceInfo,
} from './screenResourceDisplay';

const LOG_PREFIX = '[资源评估插件][运行时] ';
const NOT_READY_LOG_INTERVAL_MS = 1000;
/**
 * How long a failed start of a plug-in is not repeated. To put the whole state of a device together takes too long for
 * every step of a drag.
 */
const INIT_RETRY_MS = 1000;

const NOTHING_JUDGED = { code: AssessResultCode.success, data: [] };

/** The last time that a module was told the whole state of its device. */
interface Start {
  /** What it can be told only then. When this changes, the module is told everything anew. */
  signature: string;
  atMs: number;
  /** What the module knows since. Missing when it has refused. */
  told?: ToldCaches;
}

/** The starts of the modules. Another module of the same device knows nothing of what its predecessor was told. */
const starts = new WeakMap<WasmPluginInstance, Start>();

const notReadyLogs = new Map<string, { reason: string; atMs: number }>();

interface ReadyPlugin {
  plugin: ResourceAssessPlugin;
  wasm: WasmPluginInstance;
  told: ToldCaches;
}

/** Gives the plug-in of a device once it knows the device. It is told of it now, if the data are there. */
export function findReadyPlugin(sn: string): ReadyPlugin | undefined {
  const plugin = AssessPluginRegistry.getInstance().getDevice(sn);
  const wasm = plugin?.getWasmInstance();
  if (!plugin?.pluginEnable || !wasm) return logNotReady(sn, 'pluginReady=false');
  const signature = readDeviceSignature(sn);
  const last = starts.get(wasm);
  const isCurrent = last?.signature === signature && (last.told || Date.now() - last.atMs < INIT_RETRY_MS);
  const told = isCurrent ? last.told : startPlugin(sn, wasm, signature);
  return told && { plugin, wasm, told };
}

function startPlugin(sn: string, wasm: WasmPluginInstance, signature: string): ToldCaches | undefined {
  const description = readDeviceXml(sn);
  if (!readDeviceBaseInfo(sn) || !description) {
    const missingKeys = [
      ...(readDeviceBaseInfo(sn) ? [] : [DeviceStoreKey.baseInfo]),
      ...(description ? [] : [DeviceStoreKey.xml]),
    ];
    return logNotReady(sn, 'deviceDataReady=false', { missingKeys, dataLoadList: readDeviceDataLoadList(sn) });
  }
  const start: Start = { signature, atMs: Date.now() };
  starts.set(wasm, start);
  try {
    const payload = buildInitPayload(sn, description);
    log('initAssessParam payload 构建详情', describeInitPayload(sn, payload, description));
    const cards = findMissingCardModels(sn, payload.subCardConfigs);
    if (readInitDataMode(sn) === 'card' && cards.missingModelIds.length > 0) {
      return logNotReady(sn, 'subCardResourceReady=false', cards);
    }
    const answer = wasm.initAssessParam?.(JSON.stringify(payload));
    const parsed = typeof answer === 'string' && answer ? JSON.parse(answer) : answer;
    if (!isRecord(parsed) || parsed.code !== AssessResultCode.success) {
      const wasmMethods = [...wasm.methods.keys()];
      const hasInitAssessParam = wasm.initAssessParam !== undefined;
      logError('initAssessParam 失败', { sn, parsed, hasInitAssessParam, wasmMethods });
      return undefined;
    }
    const initPayloadSummary = summarizeInitPayload(payload);
    log('initAssessParam 成功', { sn, initPayload: payload, initPayloadSummary, parsed });
    start.told = noteCaches(sn);
  } catch (err) {
    logError('initAssessParam 异常', { sn, err });
  }
  return start.told;
}

/** A plug-in cannot judge without the resources of every card, so the cards without them are named here. */
function findMissingCardModels(sn: string, configs: readonly { ModelId: number }[]) {
  const modelIds = readAssessBaseInfo(sn).subcards.map(({ modelId }) => Number(modelId));
  const expectedModelIds = [...new Set(modelIds.filter((id) => id > 0))];
  const resolvedModelIds = configs.map(({ ModelId }) => ModelId);
  const missingModelIds = expectedModelIds.filter((id) => !resolvedModelIds.includes(id));
  return { expectedModelIds, resolvedModelIds, missingModelIds };
}

/** Tells a plug-in what has changed. One that fails at that may know anything, so next time it is told every cache. */
function tellNews(sn: string, { wasm, told }: ReadyPlugin, scene?: readonly AssessableLayer[]): void {
  try {
    for (const [text, type] of takeNews(sn, told, scene)) wasm.updateResourceCache?.(text, type);
  } catch (err) {
    told.clear();
    logError('updateResourceCache 异常', { sn, err });
    throw err;
  }
}

/** Asks whether layers fit among those of their device, or among those of a scene that stands in their place. */
export function runLayerAssess(
  { sn, layers, isRecyc = false, isFinalInteractionAssess }: AssessRequest,
  scene?: readonly AssessableLayer[],
): AssessResult {
  try {
    const ready = findReadyPlugin(sn);
    if (!ready) return makeAssessFailure(AssessResultCode.pluginNotReady, 'plugin not ready');
    const { assessed, missing } = filterLayersByAssessScreen(sn, toJudgedLayers(layers));
    if (assessed.length === 0) {
      return missing.length > 0
        ? makeAssessFailure(AssessResultCode.invalidParam, 'invalid layer screen reference')
        : toAssessResult(NOTHING_JUDGED);
    }
    tellNews(sn, ready, scene);
    if (isFinalInteractionAssess) {
      const pluginCache = readCacheParam(ready.wasm);
      logLater('assessLayerResource 调用前', { sn, isRecyc, layers: assessed, pluginCache });
    }
    const raw = ready.plugin.assessLayerResource(assessed, isRecyc);
    const result = toAssessResult(raw);
    result.data.layers = fillAssessResultLayerIds(result.data.layers, assessed);
    if (isFinalInteractionAssess) logLater('assessLayerResource 调用后', { sn, raw, result });
    return result;
  } catch (err) {
    if (isFinalInteractionAssess) logError('runLayerAssess 异常', { sn, err });
    return makeAssessFailure(AssessResultCode.pluginRuntimeError, 'plugin runtime error');
  }
}

/** Judges a scene that the device does not have yet. The next question is about the layers of the device again. */
export function assessScene(request: SceneLayerCacheSyncRequest): AssessResult {
  const { sn, replaceAll = true, assess = true } = request;
  const next = toJudgedLayers(request.layers);
  const changedIds = new Set(toNumbers(request.changedLayerIds));
  const changed = changedIds.size > 0 ? next.filter(({ layerId = Number.NaN }) => changedIds.has(layerId)) : next;
  const scene = replaceAll ? next : mergeSceneLayerCache(normalizeAssessLayers(readDeviceLayerList(sn)), next, request);
  return runLayerAssess({ sn, layers: assess ? changed : [] }, scene);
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

/** Asks how much of each output card a screen uses. */
export function readScreenResources(request: ScreenResourceDisplayRequest): ScreenResourceInfo | undefined {
  const { sn } = request;
  try {
    const ready = findReadyPlugin(sn);
    if (!ready) return undefined;
    tellNews(sn, ready);
    return buildScreenResourceInfo(request, ready.plugin.getSlotResource(), readCardName);
  } catch {
    return undefined;
  }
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

/** The cache of a full device takes longer to write than to judge, and an edit waits for the verdict. */
function logLater(text: string, data: object): void {
  setTimeout(() => log(text, data));
}

function logError(text: string, data: object): void {
  businessLogger.error(LOG_PREFIX + text, data);
}
