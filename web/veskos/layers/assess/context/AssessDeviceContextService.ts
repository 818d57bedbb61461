import { isRecord } from '../../../../common/isRecord';
import type { Description } from '../../../device/utils/xml/readers';
import { AssessCacheType, AssessResultCode } from '../../../foundation/enums/deviceData';
import { businessLogger } from '../../../foundation/logging/logger';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import type { DeviceManagerBase } from '../../../foundation/stores/deviceStores';
import type { LiveBkgItem } from '../../../foundation/types/source';
import {
  type AssessRequest,
  type AssessResult,
  fillAssessResultLayerIds,
  makeAssessFailure,
  toAssessResult,
} from '../assessResult';
import {
  type AssessCachePatch,
  buildCachePatch,
  buildCropSourcePatch,
  buildLiveBkgCache,
} from '../caches/buildCachePatch';
import type { InitDataMode } from '../caches/interfaceCache';
import { includePVWSceneLayers, toJudgedLayers } from '../caches/layerCache';
import { type AssessableScreen, buildScreenCache, isMvrScreen, type LedCanvasesByScreen } from '../caches/screenCache';
import { type AssessableLayer, isLiveBkgLayer, toNumber, toNumbers } from '../layerReading';
import type { AssessPluginRegistry } from '../plugin/AssessPluginRegistry';
import type { WasmPluginInstance } from '../plugin/ResourceAssessPlugin';
import { describeInitPayload } from './describeInitPayload';
import {
  buildInitPayload,
  digestCacheData,
  getAssessDeviceBaseInfo,
  getMissingCardModels,
  isVpuSupported,
  summarizeInitPayload,
  summarizeScreens,
} from './initPayload';
import {
  mergeSceneLayerCache,
  type PluginCacheParamReport,
  readCacheParam,
  type SceneLayerCacheSyncRequest,
} from './sceneLayerCache';
import {
  buildScreenResourceDisplay,
  buildScreenResourceInfo,
  type ScreenResourceDisplayData,
  type ScreenResourceDisplayRequest,
  type ScreenResourceInfo,
} from './screenResourceDisplay';
import { getResourceSubcardName } from './subcardNames';

/** How far a device is on the way to being judged by its plug-in. */
export enum AssessContextState {
  idle = 0,
  pluginReady = 1,
  deviceDataReady = 2,
  assessInited = 3,
  pluginFailed = 4,
}

const REQUIRED_ASSESS_DEVICE_KEYS: readonly DeviceStoreKey[] = [
  DeviceStoreKey.baseInfo,
  DeviceStoreKey.xml,
  DeviceStoreKey.layerList,
  DeviceStoreKey.screenList,
  DeviceStoreKey.interfaceList,
  DeviceStoreKey.subcardList,
  DeviceStoreKey.dataLoadList,
];

const OPTIONAL_ASSESS_DEVICE_KEYS: readonly DeviceStoreKey[] = [
  DeviceStoreKey.pictureList,
  DeviceStoreKey.liveBkgSourceList,
  DeviceStoreKey.canvasList,
  DeviceStoreKey.vpu,
  DeviceStoreKey.layerInPreset,
];

const LIST_KEYS = [
  DeviceStoreKey.layerList,
  DeviceStoreKey.screenList,
  DeviceStoreKey.interfaceList,
  DeviceStoreKey.subcardList,
] as const;

/** The key under which the screens that the page gave wait for the plug-in, beside those that the device reported. */
const BUSINESS_SCREENS = 'screenList::business';
const LOG_PREFIX = '[资源评估插件][运行时] ';
const NOT_READY_LOG_INTERVAL_MS = 1000;
/**
 * How long a failed start of a plug-in is not repeated. To put the whole state of a device together takes too long for
 * every step of a drag.
 */
const INIT_RETRY_MS = 1000;

/** Everything that is forgotten when the plug-in has to be told the state of its device anew. */
interface Baseline {
  runtimeState: AssessContextState;
  /** The changes that the plug-in could not be told yet. The newest patch of a section replaces the older ones. */
  pendingPatches: Map<string, AssessCachePatch>;
  /** The screens that the page has given. While there are any, the device's own reports change no screen. */
  authoritativeScreens?: readonly AssessableScreen[];
  digestByCacheType: Map<AssessCacheType, string>;
  receivedKeys: Set<DeviceStoreKey>;
  /** The module that knows the device. After another one was started, everything is told again. */
  initedWasm?: WasmPluginInstance;
  /** When the plug-in could last not be told the state of its device, although all data were there. */
  initFailedAt?: number;
  lastNotReadyReason?: string;
  lastNotReadyLogAt?: number;
}

interface AssessDeviceContext extends Baseline {
  readonly sn: string;
  subscribed: boolean;
  unsubscribeList: (() => void)[];
  deviceContextSignature?: string;
}

const newBaseline = (runtimeState: AssessContextState): Baseline => ({
  runtimeState,
  pendingPatches: new Map(),
  authoritativeScreens: undefined,
  digestByCacheType: new Map(),
  receivedKeys: new Set(),
  initedWasm: undefined,
  initFailedAt: undefined,
  lastNotReadyReason: undefined,
  lastNotReadyLogAt: undefined,
});

type Devices = Pick<DeviceManagerBase, 'getDeviceStoreByKey' | 'subscribeToDeviceStores' | 'addDeviceSnListener'>;

/**
 * Keeps the assessment plug-in of each device informed of the state of its device, and asks it whether layers fit. A
 * plug-in is told everything at the first occasion at which it and the device's data are there, and from then on every
 * change. Nothing here throws: without a ready plug-in an assessment is refused with a code, and the caller asks the
 * device service instead.
 */
export class AssessDeviceContextService {
  private readonly deviceContexts = new Map<string, AssessDeviceContext>();
  private unsubscribeDeviceSnList?: () => void;
  private ledScreenDataProvider?: (sn: string) => LedCanvasesByScreen | undefined;
  private xmlConsumeReader?: (sn: string) => Description;
  private subcardSilkNameProvider?: (sn: string, slotId: number) => string | undefined;
  private deviceContextSignatureProvider?: (sn: string) => string | undefined;
  private initDataMode: (sn: string) => InitDataMode = (sn) =>
    this.devices.getDeviceStoreByKey(sn, DeviceStoreKey.canvasList)?.length ? 'canvas' : 'card';

  constructor(
    private readonly devices: Devices,
    private readonly registry: AssessPluginRegistry,
  ) {}

  setLedScreenDataProvider(provider: typeof this.ledScreenDataProvider): void {
    this.ledScreenDataProvider = provider;
    this.log('LED canvasInfo provider 注入', { hasProvider: provider !== undefined });
  }

  setXmlConsumeReader(reader: typeof this.xmlConsumeReader): void {
    this.xmlConsumeReader = reader;
  }

  setSubcardSilkNameProvider(provider: typeof this.subcardSilkNameProvider): void {
    this.subcardSilkNameProvider = provider;
    this.log('子卡 silk 名 provider 注入', { hasProvider: provider !== undefined });
  }

  setDeviceContextSignatureProvider(provider: typeof this.deviceContextSignatureProvider): void {
    this.deviceContextSignatureProvider = provider;
    this.log('设备上下文签名 provider 注入', { hasProvider: provider !== undefined });
  }

  /** A project mixes devices of both modes. Unless told otherwise, a device with canvases is in "canvas" mode. */
  setInitDataMode(mode: InitDataMode | ((sn: string) => InitDataMode)): void {
    this.initDataMode = typeof mode === 'function' ? mode : () => mode;
    this.log('初始化数据模式设置', { mode });
  }

  /** While this is off, every change of a preview passes. */
  setIncludePVWSceneLayersInAssess(include: boolean): void {
    includePVWSceneLayers(include);
    this.log('PVW 图层评估开关', { include });
  }

  /** Follows the data of a device from now on. */
  registerDevice(sn: string): void {
    this.unsubscribeDeviceSnList ??= this.devices.addDeviceSnListener((snList) =>
      this.syncDeviceContextsWithActiveSnList(snList),
    );
    const context = this.ensureDeviceContext(sn);
    this.ensureDeviceContextSignature(context);
    if (context.subscribed) return;
    context.unsubscribeList = [...REQUIRED_ASSESS_DEVICE_KEYS, ...OPTIONAL_ASSESS_DEVICE_KEYS].map((key) =>
      this.devices.subscribeToDeviceStores(
        key,
        [sn],
        (_, value) => this.handleDeviceStoreChange(sn, key, value),
        `resource-assess:${sn}:${key}`,
      ),
    );
    context.subscribed = true;
    this.log('注册设备资源评估上下文', { sn });
  }

  unregisterDevice(sn: string): void {
    const context = this.deviceContexts.get(sn);
    if (context) this.destroyDeviceContext(context, 'manual-unregister');
  }

  clearDevices(): void {
    for (const sn of [...this.deviceContexts.keys()]) this.unregisterDevice(sn);
    this.unsubscribeDeviceSnList?.();
    this.unsubscribeDeviceSnList = undefined;
  }

  markPluginReady(sn: string): void {
    const context = this.enter(sn);
    if (!isInited(context)) context.runtimeState = AssessContextState.pluginReady;
    this.log('插件标记为 ready', { sn });
  }

  markPluginFailed(sn: string, error: unknown): void {
    const context = this.ensureDeviceContext(sn);
    this.forgetInitialisation(context, AssessContextState.pluginFailed);
    this.logError('插件初始化失败', { sn, error });
  }

  /**
   * Starts the plug-in for an assessment, if that has not been done. After a failure it is tried again only once in a
   * while.
   */
  ensureAssessInited(sn: string): boolean {
    const context = this.enter(sn);
    if (isInited(context)) return true;
    const { initFailedAt = Number.NEGATIVE_INFINITY } = context;
    return Date.now() - initFailedAt >= INIT_RETRY_MS && this.initAssessParam(sn);
  }

  /** Tells the plug-in the whole state of its device, as soon as both are there. */
  initAssessParam(sn: string): boolean {
    const context = this.ensureDeviceContext(sn);
    this.ensureDeviceContextSignature(context);
    if (context.runtimeState === AssessContextState.idle && this.isPluginEnabled(sn)) {
      context.runtimeState = AssessContextState.pluginReady;
      this.log('从 LayerAsser 同步插件 ready', { sn });
    }
    this.syncWasmInstanceState(context);
    if (!isPluginReady(context)) return this.refuseInit(context, 'pluginReady=false');
    if (isInited(context)) return true;

    const baseInfo = this.read(sn, DeviceStoreKey.baseInfo);
    const missingKeys = this.getMissingAssessDeviceKeys(sn);
    if (missingKeys.length > 0 || !baseInfo) {
      context.runtimeState = AssessContextState.pluginReady;
      const dataLoadList = this.read(sn, DeviceStoreKey.dataLoadList);
      const receivedKeys = [...context.receivedKeys];
      return this.refuseInit(context, 'deviceDataReady=false', { missingKeys, receivedKeys, dataLoadList });
    }
    context.runtimeState = AssessContextState.deviceDataReady;
    for (const key of LIST_KEYS) context.receivedKeys.add(key);

    const wasm = this.getWasm(sn);
    if (!wasm) {
      this.logError('设备无 wasm 实例', { sn });
      return false;
    }
    const description = this.xmlConsumeReader?.(sn);
    const initDataMode = this.initDataMode(sn);
    try {
      if (this.xmlConsumeReader && !description) return this.refuseInit(context, 'xmlConsumeReady=false');
      context.initFailedAt = Date.now();
      const payload = buildInitPayload(this.devices, sn, baseInfo, {
        description,
        initDataMode,
        ledCanvases: this.ledScreenDataProvider?.(sn),
        authoritativeScreens: context.authoritativeScreens,
      });
      const details = describeInitPayload(this.devices, sn, baseInfo, payload, description);
      this.log('initAssessParam payload 构建详情', details);
      const cards = getMissingCardModels(getAssessDeviceBaseInfo(this.devices, sn, baseInfo), payload);
      if (description && initDataMode === 'card' && cards.missingModelIds.length > 0) {
        return this.refuseInit(context, 'subCardResourceReady=false', cards);
      }
      const answer = wasm.initAssessParam?.(JSON.stringify(payload));
      const parsed = typeof answer === 'string' && answer ? JSON.parse(answer) : answer;
      if (!isRecord(parsed) || parsed.code !== AssessResultCode.success) {
        const wasmMethods = [...wasm.methods.keys()];
        const hasInitAssessParam = wasm.initAssessParam !== undefined;
        this.logError('initAssessParam 失败', { sn, parsed, hasInitAssessParam, wasmMethods });
        return false;
      }
      const initPayloadSummary = summarizeInitPayload(payload);
      this.log('initAssessParam 成功', { sn, initPayload: payload, initPayloadSummary, parsed });
    } catch (err) {
      this.logError('initAssessParam 异常', { sn, err });
      return false;
    }
    context.runtimeState = AssessContextState.assessInited;
    context.initedWasm = wasm;
    context.initFailedAt = undefined;
    this.flushPendingPatches(context);
    return true;
  }

  handleDeviceStoreChange(sn: string, key: DeviceStoreKey, value: unknown): void {
    const context = this.enter(sn);
    if (REQUIRED_ASSESS_DEVICE_KEYS.includes(key)) {
      context.receivedKeys.add(key);
      if (isPluginReady(context) && !isInited(context)) this.ensureAssessInited(sn);
    }
    if (key === DeviceStoreKey.screenList && context.authoritativeScreens) return;

    const initDataMode = this.initDataMode(sn);
    const patch = buildCachePatch(sn, key, value, {
      deviceBaseInfo: getAssessDeviceBaseInfo(this.devices, sn),
      ledScreenDataProvider: this.ledScreenDataProvider,
      initDataMode,
      canvases: this.getCanvases(sn),
      isSupportVPU: isVpuSupported(this.xmlConsumeReader?.(sn)),
    });
    if (!patch) return;
    if (key === DeviceStoreKey.canvasList && initDataMode === 'canvas') this.rebuildScreens(context);
    if (!this.ensureAssessInited(sn)) {
      context.pendingPatches.set(key, patch);
      return;
    }
    this.applyPatch(sn, patch);
    if (key === DeviceStoreKey.interfaceList) this.applyPatch(sn, buildCropSourcePatch((value ?? []) as never));
  }

  /**
   * Puts the screens of a device with canvases together. They consist of several sections, and change with each of
   * them.
   */
  private rebuildScreens({ sn, authoritativeScreens }: AssessDeviceContext): void {
    if (authoritativeScreens) this.syncScreenCache(sn, authoritativeScreens, 'canvas-change');
    else this.handleDeviceStoreChange(sn, DeviceStoreKey.screenList, this.read(sn, DeviceStoreKey.screenList) ?? []);
  }

  /** Tells the plug-in of a changed cache. An unchanged one costs no call. */
  applyPatch(sn: string, { cacheType, data }: AssessCachePatch): void {
    const { digestByCacheType } = this.ensureDeviceContext(sn);
    const wasm = this.getWasm(sn);
    const digest = digestCacheData(data);
    if (!wasm || digestByCacheType.get(cacheType) === digest) return;
    try {
      wasm.updateResourceCache?.(digest, cacheType);
      digestByCacheType.set(cacheType, digest);
    } catch (err) {
      this.logError('updateResourceCache 异常', { sn, cacheType, err });
    }
  }

  private flushPendingPatches({ sn, pendingPatches }: AssessDeviceContext): void {
    for (const patch of pendingPatches.values()) this.applyPatch(sn, patch);
    pendingPatches.clear();
  }

  syncLiveBkgCache(sn: string, sources: readonly LiveBkgItem[]): void {
    if (this.ensureAssessInited(sn)) {
      this.applyPatch(sn, { cacheType: AssessCacheType.liveBKGCache, data: buildLiveBkgCache(sources) });
    } else this.logNotReady(this.ensureDeviceContext(sn), 'assessInited=false before liveBKG cache sync');
  }

  /**
   * Tells the plug-in of the screens as the page shows them. From then on the device's reports change no screen any
   * more, so call this at every change.
   */
  syncScreenCache(sn: string, screens: readonly AssessableScreen[], source = 'business-screen'): void {
    const context = this.enter(sn);
    const data = buildScreenCache(screens, this.ledScreenDataProvider?.(sn), {
      source: 'normal-screen',
      canvases: this.getCanvases(sn),
    });
    this.log('显式同步 screenCache', { sn, source, screens: summarizeScreens(data) });
    context.authoritativeScreens = screens;
    const patch = { cacheType: AssessCacheType.screenCache, data };
    if (this.ensureAssessInited(sn)) this.applyPatch(sn, patch);
    else context.pendingPatches.set(BUSINESS_SCREENS, patch);
  }

  /**
   * Shows the plug-in a scene that the device does not have yet, and judges it. The plug-in then goes on judging by
   * that scene: when the load has ended, well or badly, call `restoreLayerCache`.
   */
  syncSceneLayerCache(request: SceneLayerCacheSyncRequest): AssessResult {
    const { sn, replaceAll = true, assess = true } = request;
    const refuse = (reason: string, message: string) => {
      this.logNotReady(this.ensureDeviceContext(sn), reason);
      return makeAssessFailure(AssessResultCode.pluginNotReady, message);
    };
    if (!this.ensureAssessInited(sn)) {
      return refuse('assessInited=false before scene layer cache sync', 'plugin not ready');
    }
    const wasm = this.getWasm(sn);
    if (!wasm) return refuse('wasm missing before scene layer cache sync', 'wasm missing');

    const next = toJudgedLayers(request.layers);
    const changedIds = new Set(toNumbers(request.changedLayerIds));
    const changed = changedIds.size > 0 ? next.filter(({ layerId = Number.NaN }) => changedIds.has(layerId)) : next;
    const cache = replaceAll ? next : mergeSceneLayerCache(this.readPluginLayerCache(sn, wasm), next, request);
    // Whatever becomes of the call, the plug-in may no longer hold the layers that it was told before.
    this.ensureDeviceContext(sn).digestByCacheType.delete(AssessCacheType.layerCache);
    try {
      wasm.updateResourceCache?.(JSON.stringify(cache), AssessCacheType.layerCache);
    } catch (err) {
      this.logError('场景缓存 updateResourceCache 异常', { sn, err });
      return makeAssessFailure(AssessResultCode.pluginRuntimeError, 'plugin runtime error');
    }
    return assess && changed.length > 0 ? this.runLayerAssess({ sn, layers: changed }) : toAssessResult(NOTHING_JUDGED);
  }

  /** Tells the plug-in the layers of the device again, after it was shown a scene. */
  restoreLayerCache(sn: string): void {
    this.handleDeviceStoreChange(sn, DeviceStoreKey.layerList, this.read(sn, DeviceStoreKey.layerList) ?? []);
  }

  getPluginCacheParam(sn: string): PluginCacheParamReport {
    return readCacheParam(this.getWasm(sn));
  }

  private readPluginLayerCache(sn: string, wasm: WasmPluginInstance): AssessableLayer[] {
    const { raw, parsed, layerCache, reason, error } = readCacheParam(wasm);
    if (reason) this.log('getCacheParam 不存在，场景缓存同步使用空缓存', { sn });
    else if (error !== undefined) this.logError('getCacheParam 异常', { sn, err: error });
    else if (layerCache.length === 0) {
      this.log('getCacheParam 未返回 layerCache', { sn, rawType: typeof raw, parsedKeys: Object.keys(parsed ?? {}) });
    }
    return layerCache as AssessableLayer[];
  }

  runLayerAssess({ sn, layers, isRecyc = false, isFinalInteractionAssess }: AssessRequest): AssessResult {
    const refuse = (reason: string, message: string) => {
      this.logNotReady(this.ensureDeviceContext(sn), reason);
      return makeAssessFailure(AssessResultCode.pluginNotReady, message);
    };
    if (!this.ensureAssessInited(sn)) return refuse('assessInited=false before assess', 'plugin not ready');
    const plugin = this.registry.getDevice(sn);
    if (!plugin) return refuse('layer asser missing before assess', 'layer asser missing');
    try {
      const { assessed, missing } = this.filterLayersByAssessScreen(sn, toJudgedLayers(layers));
      if (assessed.length === 0) {
        return missing.length > 0
          ? makeAssessFailure(AssessResultCode.invalidParam, 'invalid layer screen reference')
          : toAssessResult(NOTHING_JUDGED);
      }
      if (isFinalInteractionAssess) {
        const pluginCache = this.getPluginCacheParam(sn);
        this.logLater('assessLayerResource 调用前', { sn, isRecyc, layers: assessed, pluginCache });
      }
      const raw = plugin.assessLayerResource(assessed, isRecyc);
      const result = toAssessResult(raw);
      result.data.layers = fillAssessResultLayerIds(result.data.layers, assessed);
      if (isFinalInteractionAssess) this.logLater('assessLayerResource 调用后', { sn, raw, result });
      return result;
    } catch (err) {
      if (isFinalInteractionAssess) this.logError('runLayerAssess 异常', { sn, err });
      return makeAssessFailure(AssessResultCode.pluginRuntimeError, 'plugin runtime error');
    }
  }

  /**
   * Leaves out the layers of multiviewers, which take no resources, and those whose screen the device does not have.
   */
  private filterLayersByAssessScreen(sn: string, layers: readonly AssessableLayer[]) {
    const screens = this.read(sn, DeviceStoreKey.screenList) ?? [];
    const known = toScreenRefs(buildScreenCache(screens, this.ledScreenDataProvider?.(sn)));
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

  /** Gives how much of each output card a screen uses: by the plug-in, or else by the given figures. */
  getScreenResourceDisplayData(request: ScreenResourceDisplayRequest): ScreenResourceDisplayData {
    return buildScreenResourceDisplay(request, this.getPluginScreenResourceData(request), this.getCardName);
  }

  getPluginScreenResourceData(request: ScreenResourceDisplayRequest): ScreenResourceInfo | undefined {
    const inited = this.ensureAssessInited(request.sn);
    const plugin = this.registry.getDevice(request.sn);
    if (plugin) return buildScreenResourceInfo(request, plugin.getSlotResource(), this.getCardName);
    this.log('getSlotResource 设备无 LayerAsser', { sn: request.sn, inited });
    return undefined;
  }

  private readonly getCardName = (sn: string, slotId: number) =>
    this.subcardSilkNameProvider?.(sn, slotId) || getResourceSubcardName(this.devices, sn, slotId);

  private read<Key extends DeviceStoreKey>(sn: string, key: Key) {
    return this.devices.getDeviceStoreByKey(sn, key);
  }

  private getCanvases(sn: string) {
    return this.initDataMode(sn) === 'canvas' ? (this.read(sn, DeviceStoreKey.canvasList) ?? []) : undefined;
  }

  private getMissingAssessDeviceKeys(sn: string): DeviceStoreKey[] {
    const required = [DeviceStoreKey.baseInfo, DeviceStoreKey.xml].filter((key) => !this.read(sn, key));
    return [...required, ...LIST_KEYS.filter((key) => !Array.isArray(this.read(sn, key)))];
  }

  private getWasm = (sn: string) => this.registry.getDevice(sn)?.getWasmInstance() ?? undefined;
  private isPluginEnabled = (sn: string) => this.registry.getDevice(sn)?.pluginEnable ?? false;

  /** Gives the context of a device, brought up to date with its plug-in and its settings. */
  private enter(sn: string): AssessDeviceContext {
    const context = this.ensureDeviceContext(sn);
    this.syncWasmInstanceState(context);
    this.ensureDeviceContextSignature(context);
    return context;
  }

  private ensureDeviceContext(sn: string): AssessDeviceContext {
    const known = this.deviceContexts.get(sn);
    if (known) return known;
    const context = { sn, subscribed: false, unsubscribeList: [], ...newBaseline(AssessContextState.idle) };
    this.deviceContexts.set(sn, context);
    return context;
  }

  private getStateWithoutInit = (sn: string) =>
    this.isPluginEnabled(sn) ? AssessContextState.pluginReady : AssessContextState.idle;

  /** Another module knows nothing of what its predecessor was told. */
  private syncWasmInstanceState(context: AssessDeviceContext): void {
    const { sn, initedWasm } = context;
    if (!isInited(context) || !initedWasm || initedWasm === this.getWasm(sn)) return;
    this.forgetInitialisation(context, this.getStateWithoutInit(sn));
    this.log('检测到 wasm 实例变化，重置初始化状态', { sn });
  }

  private forgetInitialisation(context: AssessDeviceContext, runtimeState: AssessContextState): void {
    context.runtimeState = runtimeState;
    context.initedWasm = undefined;
    context.initFailedAt = undefined;
    context.digestByCacheType.clear();
  }

  /** Some settings can only be told to a plug-in at its start, so it is started anew when one of them changes. */
  private ensureDeviceContextSignature(context: AssessDeviceContext): void {
    const { sn, deviceContextSignature: previousSignature } = context;
    const signature = this.deviceContextSignatureProvider?.(sn) || this.getDefaultSignature(sn);
    context.deviceContextSignature = signature;
    if (previousSignature === undefined || previousSignature === signature) return;
    Object.assign(context, newBaseline(this.getStateWithoutInit(sn)));
    this.log('重置资源评估初始化基线', { sn, reason: 'device-context-signature-changed' });
    this.log('设备上下文签名变化', { sn, previousSignature, signature });
  }

  private getDefaultSignature(sn: string): string {
    const base = this.read(sn, DeviceStoreKey.baseInfo);
    return JSON.stringify({
      projectId: base?.projectInfo?.identify ?? '',
      deviceWorkMode: base?.mode?.workMode ?? null,
      senderCapacityMode: base?.senderCapacityInfo?.capacity ?? null,
    });
  }

  private syncDeviceContextsWithActiveSnList(activeSnList: readonly string[]): void {
    for (const context of [...this.deviceContexts.values()]) {
      const { sn, subscribed } = context;
      if (!subscribed || activeSnList.includes(sn)) continue;
      this.log('检测到设备已从 DeviceManager 移除，销毁资源评估上下文', { sn, activeSnList });
      this.destroyDeviceContext(context, 'device-manager-remove', { activeSnList });
    }
  }

  private destroyDeviceContext(context: AssessDeviceContext, reason: string, extra: object = {}): void {
    const { sn, unsubscribeList } = context;
    for (const unsubscribe of unsubscribeList) unsubscribe();
    this.deviceContexts.delete(sn);
    const wasmDestroyed = this.registry.unregisterDevice(sn);
    this.log('销毁设备资源评估上下文', { sn, reason, wasmDestroyed, ...extra });
  }

  private refuseInit(context: AssessDeviceContext, reason: string, extra?: object): false {
    this.logNotReady(context, reason, extra);
    return false;
  }

  /** A drag asks many times a second, so a repeated reason is logged only now and then. */
  private logNotReady(context: AssessDeviceContext, reason: string, extra: object = {}): void {
    const now = Date.now();
    const { sn, runtimeState, lastNotReadyReason, lastNotReadyLogAt = Number.NEGATIVE_INFINITY } = context;
    if (reason === lastNotReadyReason && now - lastNotReadyLogAt < NOT_READY_LOG_INTERVAL_MS) return;
    context.lastNotReadyReason = reason;
    context.lastNotReadyLogAt = now;
    this.log('插件未就绪', {
      sn,
      reason,
      runtimeState,
      pluginReady: isPluginReady(context),
      assessInited: isInited(context),
      deviceDataReady: isInited(context) || runtimeState === AssessContextState.deviceDataReady,
      ...extra,
    });
  }

  private log(text: string, data: object): void {
    businessLogger.info(LOG_PREFIX + text, data);
  }

  /** The cache of a full device takes longer to write than to judge, and an edit waits for the verdict. */
  private logLater(text: string, data: object): void {
    setTimeout(() => this.log(text, data));
  }

  private logError(text: string, data: object): void {
    businessLogger.error(LOG_PREFIX + text, data);
  }
}

const NOTHING_JUDGED = { code: AssessResultCode.success, data: [] };

const isInited = ({ runtimeState }: Baseline) => runtimeState === AssessContextState.assessInited;
const isPluginReady = ({ runtimeState }: Baseline) =>
  runtimeState !== AssessContextState.idle && runtimeState !== AssessContextState.pluginFailed;

const toScreenRefs = (screens: readonly { screenId?: number; guid?: string }[]) =>
  new Set(screens.flatMap(({ screenId, guid }) => [toNumber(screenId), guid || undefined]));
