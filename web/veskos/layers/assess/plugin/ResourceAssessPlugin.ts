import { createQueue } from '../../../../common/createQueue';
import { EventBus } from '../../../foundation/instances/EventBus';
import { businessLogger } from '../../../foundation/logging/logger';
import { fetchDeviceFile } from '../../../foundation/utils/fetchDeviceFile';
import type { AssessableLayer } from '../layerReading';
import { type ModuleCall, type OpenModule, openModule } from './openModule';

/** The name under which a plug-in is also looked for at the address of the page. */
export const ASSESS_WASM_FILE = 'resource.wasm';
export const ASSESS_REQUIRED_METHODS = ['initAssessParam', 'assessLayersResource', 'updateResourceCache'] as const;
export const ASSESS_OPTIONAL_METHODS = ['getSlotResource'] as const;

/** For so long a download may take. One that stands still, as on a lost line, would hold up all later loads. */
const DOWNLOAD_LIMIT_MS = 60_000;

const LOG_PREFIX = '[RESOURCE ASSESS][WASM assessLayerResource]: ';
const OK = 200;

/** A plug-in file, and the digest by which it is known again. */
interface PluginFile {
  content: ArrayBuffer;
  digest: string;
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

/** Tells the serial number of each device whose plug-in has just become ready. */
export const startedPlugins = new EventBus<{ ready: string }>();

const parse = (answer: unknown): unknown => (answer && typeof answer === 'string' ? JSON.parse(answer) : answer);
const httpError = ({ status, statusText }: Response) => new Error(`HTTP ${status}: ${statusText}`);

/**
 * The resource assessment plug-in of one device: a WebAssembly module that knows the device's resources, and says
 * whether layers fit without asking the device. `pluginEnable` tells whether it can be asked. A call into the module
 * never fails; it gives null instead.
 */
export class ResourceAssessPlugin {
  pluginEnable = false;
  private wasmInstance: OpenModule | null = null;
  private md5 = '';
  /** Loads of one device follow each other, or a slow old module could end up under the digest of a newer one. */
  private readonly inTurn = createQueue();
  /** Changes with every clean-up. A load that was under way then must not bring its module back. */
  private generation = 0;

  constructor(private readonly deviceSn: string) {}

  getMD5 = () => this.md5;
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
      startedPlugins.emit('ready', deviceSn);
      return;
    }
    if (this.md5 || this.wasmInstance) this.cleanup();
    this.md5 = md5;
    this.logInfo('开始初始化资源评估插件', { url, md5, deviceSn });
    try {
      const { generation } = this;
      const file = await this.fetchWasmByPriority(url, md5);
      if (generation !== this.generation) throw new Error('the plug-in was given up while it was loading');
      await this.startModule(file);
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
  async fetchWasmByPriority(url: string, md5: string): Promise<PluginFile> {
    let lastError: unknown = new Error('资源评估插件URL请求失败');
    for (const [place, candidate] of this.getWasmRequestUrls(url).entries()) {
      const address = new URL(candidate);
      address.searchParams.set('v', md5 || String(Date.now()));
      const requestUrl = address.href;
      try {
        const response = await fetchDeviceFile(requestUrl, DOWNLOAD_LIMIT_MS);
        if (response.status !== OK) {
          lastError = httpError(response);
          this.logInfo('资源评估插件URL请求失败，尝试下一个URL', { url, requestUrl, status: response.status });
          continue;
        }
        const file = await this.readFile(response, md5);
        if (place > 0) this.logInfo('资源评估插件使用备用URL初始化', { url, requestUrl });
        return file;
      } catch (error) {
        lastError = error;
        this.logInfo('资源评估插件URL请求异常，尝试下一个URL', { url, requestUrl, error });
      }
    }
    throw lastError;
  }

  private async readFile(response: Response, md5: string): Promise<PluginFile> {
    const content = await response.arrayBuffer();
    const { md5: digestOf } = await import('hash-wasm');
    const digest = await digestOf(new Uint8Array(content));
    if (md5 && digest !== md5.toLowerCase()) throw new Error(`MD5 ${digest}, expected ${md5}`);
    return { content, digest };
  }

  private async startModule({ content, digest }: PluginFile): Promise<void> {
    const { deviceSn, generation } = this;
    try {
      const module = await openModule(deviceSn, content, digest);
      this.requireMethods(module);
      if (generation !== this.generation) {
        module.stop();
        throw new Error('the plug-in was given up while it was starting');
      }
      this.wasmInstance = module;
      this.pluginEnable = true;
      this.logInfo('WASM实例初始化成功', { deviceSn, methods: [...module.methods].sort() });
    } catch (error) {
      this.pluginEnable = false;
      this.logError('WASM实例化失败', error);
      throw new AssessPluginError('INSTANTIATE_FAILED', error);
    }
    startedPlugins.emit('ready', deviceSn);
  }

  private requireMethods({ methods, giveUp }: OpenModule): void {
    const listMissing = (names: readonly string[]) => names.filter((name) => !methods.includes(name));
    const details = { deviceSn: this.deviceSn, registeredMethods: methods };
    const missing = listMissing(ASSESS_REQUIRED_METHODS);
    if (missing.length > 0) {
      giveUp('the module lacks functions');
      this.logError('WASM必需方法缺失', { ...details, missing });
      throw new AssessPluginError('REQUIRED_METHOD_MISSING', { ...details, missing });
    }
    const missingOptional = listMissing(ASSESS_OPTIONAL_METHODS);
    if (missingOptional.length > 0) this.logError('WASM可选方法缺失', { ...details, missing: missingOptional });
  }

  /**
   * Tells the module the news and asks it, in one message. A module that has ended is not asked again. An empty answer
   * counts for its question alone.
   */
  async ask(news: readonly ModuleCall[], question: ModuleCall): Promise<unknown> {
    const module = this.wasmInstance;
    if (!module) throw new Error('no module');
    try {
      return parse(await module.call(...news, question));
    } finally {
      if (!module.isOpen() && this.wasmInstance === module) this.cleanup();
    }
  }

  async assessLayerResource(
    layers: readonly AssessableLayer[],
    isRecyc = false,
    news: readonly ModuleCall[] = [],
  ): Promise<unknown> {
    if (this.isGone('assessLayersResource')) return null;
    try {
      return (await this.ask(news, ['assessLayersResource', JSON.stringify(layers), isRecyc])) || null;
    } catch (error) {
      this.logError('图层资源评估失败', error);
      return null;
    }
  }

  /** A module need not have this function. Without an answer this gives nothing, which is no failure. */
  async getSlotResource(news: readonly ModuleCall[] = []): Promise<unknown> {
    if (this.isGone('getSlotResource')) return null;
    try {
      return (await this.ask(news, ['getSlotResource'])) ?? undefined;
    } catch (error) {
      this.logError('获取图层资源展示失败', error);
      return null;
    }
  }

  /** Whether no module runs that could answer. It may have ended since the caller has looked. */
  private isGone(method: string): boolean {
    const isGone = !this.wasmInstance;
    if (isGone) this.logError(`WASM实例或${method}方法不存在`, { deviceSn: this.deviceSn });
    return isGone;
  }

  /** Stops the module. The plug-in can be loaded again afterwards. */
  cleanup(): void {
    this.generation++;
    this.wasmInstance?.stop();
    this.wasmInstance = null;
    this.pluginEnable = false;
    this.md5 = '';
  }

  private logInfo(text: string, data: unknown): void {
    businessLogger.info(LOG_PREFIX + text, data);
  }

  private logError(text: string, data: unknown): void {
    businessLogger.error(LOG_PREFIX + text, data);
  }
}
