import { createQueue } from '../../../../common/createQueue';
import { pause } from '../../../../common/pause';
import { businessLogger } from '../../../foundation/logging/logger';
import type { AssessableLayer } from '../layerReading';
import { AssessModuleRuntime, MODULE_SLOT, type ModuleRecord } from './AssessModuleRuntime';

/** The name under which a plug-in is also looked for at the address of the page. */
export const ASSESS_WASM_FILE = 'resource.wasm';
export const ASSESS_REQUIRED_METHODS = ['initAssessParam', 'assessLayersResource', 'updateResourceCache'] as const;
export const ASSESS_OPTIONAL_METHODS = ['getSlotResource'] as const;
export const ASSESS_METHOD_POLL_MS = 50;
export const ASSESS_METHOD_WAIT_MS = 2000;

/** For so long a download may take. One that stands still, as on a lost line, would hold up all later loads. */
const DOWNLOAD_LIMIT_MS = 60_000;

const LOG_PREFIX = '[RESOURCE ASSESS][WASM assessLayerResource]: ';
const OK = 200;

/** The functions of a plug-in. Data goes in and comes out as JSON text. */
export interface AssessMethods {
  initAssessParam?: (payload: string) => unknown;
  assessLayersResource?: (layers: string, isRecyc: boolean) => unknown;
  updateResourceCache?: (data: string, cacheType: number) => unknown;
  getSlotResource?: () => unknown;
  getCacheParam?: () => unknown;
  enableAssessLogger?: (enable: boolean) => unknown;
}

/** A started module. Each of its functions is also a field of this record. */
export interface WasmPluginInstance extends AssessMethods, ModuleRecord {
  id: string;
  go?: AssessModuleRuntime;
  wasm: WebAssembly.Instance;
  isInited: boolean;
  isEnabled: boolean;
}

type ErrorCode = 'INIT_FAILED' | 'INSTANTIATE_FAILED' | 'REQUIRED_METHOD_MISSING';

export class AssessPluginError extends Error {
  constructor(
    readonly code: ErrorCode,
    readonly details: unknown,
  ) {
    super(`资源评估插件初始化失败: ${code}`);
  }
}

type DeviceCallback = (plugin: ResourceAssessPlugin) => void;

const parse = (answer: unknown): unknown => (typeof answer === 'string' ? JSON.parse(answer) : answer);
const httpError = ({ status, statusText }: Response) => new Error(`HTTP ${status}: ${statusText}`);
const hasMethod = (record: WasmPluginInstance, name: string) => typeof Reflect.get(record, name) === 'function';

/**
 * The resource assessment plug-in of one device: a WebAssembly module that knows the device's resources, and says
 * whether layers fit without asking the device. `pluginEnable` tells whether it can be asked. A call into the module
 * never throws; it gives null instead.
 */
export class ResourceAssessPlugin {
  private static readonly deviceCallbacks = new Map<string, DeviceCallback>();

  pluginEnable = false;
  private wasmInstance: WasmPluginInstance | null = null;
  private md5 = '';
  /** Loads of one device follow each other, or a slow old module could end up under the digest of a newer one. */
  private readonly inTurn = createQueue();
  /** Changes with every clean-up. A load that was under way then must not bring its module back. */
  private generation = 0;

  constructor(private readonly deviceSn: string) {}

  static registerDeviceCallback(sn: string, callback: DeviceCallback): void {
    ResourceAssessPlugin.deviceCallbacks.set(sn, callback);
  }

  static unregisterDeviceCallback(snList: readonly string[]): void {
    for (const sn of snList) ResourceAssessPlugin.deviceCallbacks.delete(sn);
  }

  static execDeviceCallback(sn: string, plugin: ResourceAssessPlugin): void {
    try {
      ResourceAssessPlugin.deviceCallbacks.get(sn)?.(plugin);
    } catch (error) {
      plugin.logError('设备回调执行失败', { deviceSn: sn, error });
    }
  }

  getMD5 = () => this.md5;
  getDeviceSn = () => this.deviceSn;
  getWasmInstance = () => this.wasmInstance;

  /**
   * Loads and starts the plug-in file. A running module with the same digest stays. Rejects with "INIT_FAILED" when the
   * file is missing, altered or unusable.
   */
  init(url: string, md5: string): Promise<void> {
    return this.inTurn(() => this.load(url, md5));
  }

  private async load(url: string, md5: string): Promise<void> {
    const { deviceSn } = this;
    if (md5 && md5 === this.md5 && this.pluginEnable && this.wasmInstance) {
      this.logInfo('MD5相同，跳过资源评估插件初始化', { deviceSn, md5 });
      ResourceAssessPlugin.execDeviceCallback(deviceSn, this);
      return;
    }
    if (this.md5 || this.wasmInstance) this.cleanup();
    this.md5 = md5;
    this.logInfo('开始初始化资源评估插件', { url, md5, deviceSn });
    try {
      const { generation } = this;
      const response = await this.fetchWasmByPriority(url, md5);
      if (generation !== this.generation) throw new Error('the plug-in was given up while it was loading');
      await this.initStreaming(response);
    } catch (error) {
      this.pluginEnable = false;
      this.logError('资源评估插件初始化失败', error);
      throw new AssessPluginError('INIT_FAILED', error);
    }
  }

  getWasmRequestUrls(url: string): string[] {
    const { origin } = globalThis.location;
    const fallback = `${origin}/${ASSESS_WASM_FILE}`;
    try {
      return [...new Set([new URL(url, `${origin}/`).href, fallback])];
    } catch (error) {
      this.logError('资源评估插件URL解析失败', { url, error });
      return [fallback];
    }
  }

  /**
   * Gives the plug-in file from the first address that has it. With a digest, only the very file that it belongs to.
   */
  async fetchWasmByPriority(url: string, md5: string): Promise<Response> {
    let lastError: unknown = new Error('资源评估插件URL请求失败');
    for (const [place, candidate] of this.getWasmRequestUrls(url).entries()) {
      const address = new URL(candidate);
      address.searchParams.set('v', md5 || String(Date.now()));
      const requestUrl = address.href;
      try {
        // The device names the address. It might be that of a command, which the device service takes from this page.
        const path = decodeURIComponent(address.pathname);
        if (path.startsWith('/vesko/') && !path.endsWith('.wasm')) throw new Error('the address is that of a command');
        const response = await fetch(requestUrl, { cache: 'no-cache', signal: AbortSignal.timeout(DOWNLOAD_LIMIT_MS) });
        if (response.status !== OK) {
          lastError = httpError(response);
          this.logInfo('资源评估插件URL请求失败，尝试下一个URL', { url, requestUrl, status: response.status });
          continue;
        }
        const checked = md5 ? await this.checkFile(response, md5) : response;
        if (place > 0) this.logInfo('资源评估插件使用备用URL初始化', { url, requestUrl });
        return checked;
      } catch (error) {
        lastError = error;
        this.logInfo('资源评估插件URL请求异常，尝试下一个URL', { url, requestUrl, error });
      }
    }
    throw lastError;
  }

  private async checkFile(response: Response, md5: string): Promise<Response> {
    const content = await response.arrayBuffer();
    const { md5: digestOf } = await import('hash-wasm');
    const digest = await digestOf(new Uint8Array(content));
    if (digest !== md5.toLowerCase()) throw new Error(`MD5 ${digest}, expected ${md5}`);
    return new Response(content, { headers: { 'Content-Type': 'application/wasm' } });
  }

  async initStreaming(response: Response): Promise<void> {
    const { deviceSn, generation } = this;
    try {
      if (response.status !== OK) throw httpError(response);
      const go = new AssessModuleRuntime();
      const { instance: wasm } = await WebAssembly.instantiateStreaming(response, go.importObject);
      if (generation !== this.generation) throw new Error('the plug-in was given up while it was starting');
      const record: WasmPluginInstance = {
        id: deviceSn,
        methods: new Map(),
        go,
        wasm,
        isInited: false,
        isEnabled: true,
      };
      Reflect.set(globalThis, MODULE_SLOT, record);
      try {
        this.wasmInstance = record;
        go.run(wasm);
        await this.waitForRequiredMethods(record);
      } finally {
        // Another device's module may have begun to start in the meantime.
        if (Reflect.get(globalThis, MODULE_SLOT) === record) Reflect.deleteProperty(globalThis, MODULE_SLOT);
      }
      if (generation !== this.generation) throw new Error('the plug-in was given up while it was starting');
      this.pluginEnable = true;
      this.logInfo('WASM实例初始化成功', { deviceSn, methods: this.getRegisteredMethodNames(record) });
    } catch (error) {
      this.pluginEnable = false;
      this.logError('WASM实例化失败', error);
      throw new AssessPluginError('INSTANTIATE_FAILED', error);
    }
    ResourceAssessPlugin.execDeviceCallback(deviceSn, this);
  }

  /** A module may register its functions a while after its start. */
  async waitForRequiredMethods(record: WasmPluginInstance): Promise<void> {
    const { deviceSn } = this;
    const end = Date.now() + ASSESS_METHOD_WAIT_MS;
    const listMissing = () => {
      this.bindRegisteredMethods(record);
      return { required: this.getMissingRequiredMethods(record), optional: this.getMissingOptionalMethods(record) };
    };
    let missing = listMissing();
    while (missing.required.length + missing.optional.length > 0 && Date.now() < end) {
      await pause(ASSESS_METHOD_POLL_MS);
      missing = listMissing();
    }
    const diagnostics = { deviceSn, ...this.getWasmMethodDiagnostics(record) };
    if (missing.required.length > 0) {
      const details = { ...diagnostics, missing: missing.required };
      this.logError('WASM必需方法缺失', details);
      throw new AssessPluginError('REQUIRED_METHOD_MISSING', details);
    }
    if (missing.optional.length > 0) {
      this.logError('WASM可选方法缺失', { ...diagnostics, missing: missing.optional });
    }
  }

  bindRegisteredMethods(record: WasmPluginInstance): void {
    for (const [name, method] of record.methods) if (!hasMethod(record, name)) Reflect.set(record, name, method);
  }

  getRegisteredMethodNames = ({ methods }: WasmPluginInstance) => [...methods.keys()].sort();
  getMissingRequiredMethods = (record: WasmPluginInstance) =>
    ASSESS_REQUIRED_METHODS.filter((name) => !hasMethod(record, name));
  getMissingOptionalMethods = (record: WasmPluginInstance) =>
    ASSESS_OPTIONAL_METHODS.filter((name) => !hasMethod(record, name));

  getWasmMethodDiagnostics(record: WasmPluginInstance | null) {
    return {
      pluginEnabled: this.pluginEnable,
      hasWasmInstance: this.wasmInstance !== null,
      wasmKeys: Object.keys(record ?? {}),
      registeredMethods: record ? this.getRegisteredMethodNames(record) : [],
      hasGetSlotResource: typeof record?.getSlotResource,
    };
  }

  assessLayerResource(layers: readonly AssessableLayer[], isRecyc = false): unknown {
    const { deviceSn, wasmInstance } = this;
    if (!wasmInstance?.assessLayersResource) {
      this.logError('WASM实例或assessLayersResource方法不存在', { deviceSn });
      return null;
    }
    try {
      return parse(wasmInstance.assessLayersResource(JSON.stringify(layers), isRecyc) || null);
    } catch (error) {
      this.logError('图层资源评估失败', error);
      return null;
    }
  }

  getSlotResource(): unknown {
    const { deviceSn, wasmInstance } = this;
    if (!wasmInstance?.getSlotResource) {
      const details = { deviceSn, ...this.getWasmMethodDiagnostics(wasmInstance) };
      this.logError('WASM实例或getSlotResource方法不存在', details);
      return null;
    }
    try {
      return parse(wasmInstance.getSlotResource()) ?? null;
    } catch (error) {
      this.logError('获取图层资源展示失败', error);
      return null;
    }
  }

  /** Stops the module. The plug-in can be loaded again afterwards. */
  cleanup(): void {
    const record = this.wasmInstance;
    this.generation++;
    this.wasmInstance = null;
    this.pluginEnable = false;
    this.md5 = '';
    try {
      record?.go?.release();
    } catch (error) {
      this.logError('清理 WASM Go 运行时资源失败', { deviceSn: this.deviceSn, error });
    }
    if (record) record.go = undefined;
  }

  private logInfo(text: string, data: unknown): void {
    businessLogger.info(LOG_PREFIX + text, data);
  }

  private logError(text: string, data: unknown): void {
    businessLogger.error(LOG_PREFIX + text, data);
  }
}
