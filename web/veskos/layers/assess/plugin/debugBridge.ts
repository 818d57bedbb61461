// The functions by which a developer can ask the assessment plug-ins from the script console of the page.
import { isRecord } from '../../../../common/isRecord';
import type { AssessPluginRegistry } from './AssessPluginRegistry';

export const ASSESS_DEBUG_BRIDGE_NAME = '__RESOURCE_ASSESS_DEBUG__';
const ASSESS_DEBUG_PARSE_DEPTH = 4;

/** Reads JSON text that may itself hold JSON text. Text that is no JSON stays as it is. */
export function parseDebugJson(value: unknown, depth = ASSESS_DEBUG_PARSE_DEPTH): unknown {
  if (typeof value !== 'string' || depth <= 0) return value;
  try {
    return parseDebugJson(JSON.parse(value), depth - 1);
  } catch {
    return value;
  }
}

/** Finds the layers in what a plug-in tells of its caches. */
export function extractDebugLayerCache(value: unknown): unknown[] {
  const layers = isRecord(value) ? (value.layerCache ?? value.layers) : value;
  return Array.isArray(layers) ? layers : [];
}

const withParsed = (raw: unknown) => ({ raw, parsed: parseDebugJson(raw) });

export function createDebugBridge(registry: AssessPluginRegistry) {
  const getWasm = (sn: string) => registry.getDevice(sn)?.getWasmInstance() ?? undefined;
  const call = async (sn: string, name: string, ...args: unknown[]) =>
    getWasm(sn)?.methods.includes(name) ? getWasm(sn)?.call([name, ...args]) : undefined;
  const getCacheParam = async (sn: string) => {
    const raw = await call(sn, 'getCacheParam');
    return raw === undefined ? undefined : withParsed(raw);
  };
  const getRawSlotResource = (sn: string) => call(sn, 'getSlotResource');

  const getDeviceInfo = (deviceSn: string) => {
    const plugin = registry.getDevice(deviceSn);
    const module = getWasm(deviceSn);
    const methods = module?.methods ?? [];
    return {
      deviceSn,
      pluginEnable: plugin?.pluginEnable ?? false,
      md5: plugin?.getMD5(),
      hasLayerAsser: plugin !== undefined,
      hasWasm: module !== undefined,
      wasmKeys: Object.keys(module ?? {}),
      registeredMethods: [...methods].sort(),
      hasGetCacheParam: methods.includes('getCacheParam'),
      hasGetSlotResource: methods.includes('getSlotResource'),
    };
  };

  return {
    version: '1.0.0',
    listDevices: () => registry.getAllDeviceSns().map(getDeviceInfo),
    getLayerAsser: (sn: string) => registry.getDevice(sn),
    getWasm,
    getCacheParam,
    getLayerCache: async (sn: string) => extractDebugLayerCache((await getCacheParam(sn))?.parsed),
    getRawSlotResource,
    getSlotResource: (sn: string) => registry.getDevice(sn)?.getSlotResource(),
    enableAssessLogger: async (sn: string, enable = true) => {
      await call(sn, 'enableAssessLogger', enable);
      return getWasm(sn)?.methods.includes('enableAssessLogger') ?? false;
    },
    snapshot: async (sn: string) => {
      if (!registry.hasDevice(sn)) return undefined;
      const cacheParam = await getCacheParam(sn);
      return {
        ...getDeviceInfo(sn),
        cacheParam,
        layerCache: extractDebugLayerCache(cacheParam?.parsed),
        rawSlotResource: withParsed(await getRawSlotResource(sn)),
        capturedAt: new Date().toISOString(),
      };
    },
  };
}

/** Puts these functions on the page. Does nothing in a worker. */
export function installWindowDebugBridge(registry: AssessPluginRegistry): void {
  if (typeof window !== 'undefined') Reflect.set(window, ASSESS_DEBUG_BRIDGE_NAME, createDebugBridge(registry));
}
