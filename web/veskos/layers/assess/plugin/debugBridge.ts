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
  const getCacheParam = (sn: string) => {
    const record = getWasm(sn);
    return record?.getCacheParam && withParsed(record.getCacheParam());
  };
  const getRawSlotResource = (sn: string) => getWasm(sn)?.getSlotResource?.();

  const getDeviceInfo = (deviceSn: string) => {
    const plugin = registry.getDevice(deviceSn);
    const record = getWasm(deviceSn);
    return {
      deviceSn,
      pluginEnable: plugin?.pluginEnable ?? false,
      md5: plugin?.getMD5(),
      hasLayerAsser: plugin !== undefined,
      hasWasm: record !== undefined,
      wasmKeys: Object.keys(record ?? {}),
      registeredMethods: [...(record?.methods.keys() ?? [])].sort(),
      hasGetCacheParam: typeof record?.getCacheParam === 'function',
      hasGetSlotResource: typeof record?.getSlotResource === 'function',
    };
  };

  return {
    version: '1.0.0',
    listDevices: () => registry.getAllDeviceSns().map(getDeviceInfo),
    getLayerAsser: (sn: string) => registry.getDevice(sn),
    getWasm,
    getCacheParam,
    getLayerCache: (sn: string) => extractDebugLayerCache(getCacheParam(sn)?.parsed),
    getRawSlotResource,
    getSlotResource: (sn: string) => registry.getDevice(sn)?.getSlotResource(),
    enableAssessLogger: (sn: string, enable = true) => {
      const record = getWasm(sn);
      record?.enableAssessLogger?.(enable);
      return record?.enableAssessLogger !== undefined;
    },
    snapshot: (sn: string) => {
      if (!registry.hasDevice(sn)) return undefined;
      const cacheParam = getCacheParam(sn);
      return {
        ...getDeviceInfo(sn),
        cacheParam,
        layerCache: extractDebugLayerCache(cacheParam?.parsed),
        rawSlotResource: withParsed(getRawSlotResource(sn)),
        capturedAt: new Date().toISOString(),
      };
    },
  };
}

/** Puts these functions on the page. Does nothing in a worker. */
export function installWindowDebugBridge(registry: AssessPluginRegistry): void {
  if (typeof window !== 'undefined') Reflect.set(window, ASSESS_DEBUG_BRIDGE_NAME, createDebugBridge(registry));
}
