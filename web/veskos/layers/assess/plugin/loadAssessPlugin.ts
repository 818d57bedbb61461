import { isSuccess } from '../../../api/client/serviceReply';
import { getAssessPlugin } from '../../../api/endpoints/plugins';
import { deviceManager } from '../../../device/core/DeviceManager';
import { businessLogger } from '../../../foundation/logging/logger';
import { findReadyPlugin } from '../context/askPlugin';
import { AssessPluginRegistry } from './AssessPluginRegistry';
import { START_LIMIT_MS } from './openModule';

/** The newest load of each device. An older one may fail long after it, and must not take its plug-in away. */
const newestLoads = new Map<string, symbol>(); // @owner request

/**
 * Loads the assessment plug-in of a device and tells it the state of the device. Call it when the device is first
 * needed, and again after a reconnection, because the device may have another plug-in by then. Nothing has to wait for
 * it: meanwhile, and when it gives false, the device service judges. The log then says why. `onSilence` is called when
 * the device has not answered at all, and may well do so later.
 */
export async function loadAssessPlugin(sn: string, onSilence?: () => void): Promise<boolean> {
  const registry = AssessPluginRegistry.getInstance();
  const load = Symbol(sn);
  newestLoads.set(sn, load);
  const isOutdated = () => newestLoads.get(sn) !== load || !deviceManager.hasDevice(sn);

  try {
    const reply = await getAssessPlugin({ sn });
    if (isOutdated()) return false;
    if (!isSuccess(reply) && reply.isUnanswered) onSilence?.();
    if (!isSuccess(reply)) throw new Error(`no plug-in: ${reply.code} ${reply.message}`);
    const plugin = registry.createDevice(sn);
    await plugin.init(reply.data.url, reply.data.md5);
    // The device may have gone before its turn came, and nothing would end this module any more.
    if (registry.getDevice(sn) !== plugin) plugin.cleanup();
  } catch (error) {
    if (isOutdated()) return false;
    registry.getDevice(sn)?.cleanup();
    businessLogger.error('[资源评估插件][运行时] 插件初始化失败', { sn, error });
    return false;
  }
  if (isOutdated()) return false;
  return (await findReadyPlugin(sn, START_LIMIT_MS)) !== undefined;
}
