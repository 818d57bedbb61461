import { serviceConnectionAtom } from '../../../api/stores/serviceConnection';
import { deviceManager } from '../../../device/core/DeviceManager';
import { Retry } from '../../../device/core/Retry';
import { businessLogger } from '../../../foundation/logging/logger';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { stopAll } from '../../../foundation/utils/stopAll';
import { setIncludePVWSceneLayersInAssess } from '../caches/layerCache';
import { AssessPluginRegistry } from './AssessPluginRegistry';
import { loadAssessPlugin } from './loadAssessPlugin';

interface NeededDevice {
  /** Whether the device answers. After a time without answers it may have another plug-in. */
  isReachable: boolean;
  /** Asks a device again that has not answered. */
  retry: Retry;
}

/** The devices whose screens have been on the operating page. @owner stores */
const needed = new Map<string, NeededDevice>();

/**
 * Starts the assessment plug-ins of these devices, as far as they do not run yet. Call it whenever devices are shown:
 * one that came back while its project was closed could not be asked then.
 */
export function needAssessPlugins(snList: readonly string[]): void {
  for (const sn of snList) {
    if (!needed.has(sn)) needed.set(sn, { isReachable: false, retry: new Retry() });
    follow(sn);
  }
}

/**
 * Keeps the plug-ins of the needed devices. They are loaded again after a lost connection, and end when their device
 * leaves. Gives the function that ends this.
 */
export function followAssessPlugins(): () => void {
  setIncludePVWSceneLayersInAssess(true);
  const followAll = () => [...needed.keys()].forEach(follow);
  return stopAll(
    serviceConnectionAtom.subscribe(followAll),
    deviceManager.watchSection(DeviceStoreKey.baseInfo, follow),
    () => [...needed.keys()].forEach(forget),
  );
}

function follow(sn: string): void {
  const device = needed.get(sn);
  if (!device) return;
  if (!deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.baseInfo)) {
    forget(sn);
    return;
  }
  const wasReachable = device.isReachable;
  device.isReachable = serviceConnectionAtom.get().state === 'connected' && deviceManager.canLoad(sn);
  if (wasReachable === device.isReachable) return;
  device.retry.reset();
  if (!device.isReachable) return;
  load(sn, device);
}

function load(sn: string, device: NeededDevice): void {
  const loadAgain = () => needed.get(sn) === device && device.isReachable && load(sn, device);
  void loadAssessPlugin(sn, () => device.retry.later(loadAgain));
}

function forget(sn: string): void {
  needed.get(sn)?.retry.reset();
  needed.delete(sn);
  const wasmDestroyed = AssessPluginRegistry.getInstance().unregisterDevice(sn);
  businessLogger.info('[资源评估插件][运行时] 销毁设备资源评估上下文', { sn, wasmDestroyed });
}
