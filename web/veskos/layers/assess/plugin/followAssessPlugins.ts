import { serviceConnectionAtom } from '../../../api/stores/serviceConnection';
import { deviceManager } from '../../../device/core/DeviceManager';
import { Retry } from '../../../device/core/Retry';
import { keepSame } from '../../../device/reports/listChanges';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { watchFields } from '../../../foundation/stores/storeFields';
import type { DeviceScreenInfo } from '../../../foundation/types/screen';
import { stopAll } from '../../../foundation/utils/stopAll';
import { useEditorStore } from '../../layerEditorStore';
import { LayerAssessRuntime } from '../LayerAssessRuntime';
import { loadAssessPlugin } from './loadAssessPlugin';

interface NeededDevice {
  /** Whether the device answers. After a time without answers it may have another plug-in. */
  isReachable: boolean;
  /** Asks a device again that has not answered. */
  retry: Retry;
  /** The screens of the editor, as the plug-in was told of them. */
  screens: readonly DeviceScreenInfo[];
}

/** The devices whose screens have been on the operating page. */
const needed = new Map<string, NeededDevice>();

/**
 * Starts the assessment plug-ins of these devices, as far as they do not run yet. Call it whenever devices are shown:
 * one that came back while its project was closed could not be asked then.
 */
export function needAssessPlugins(snList: readonly string[]): void {
  for (const sn of snList) {
    if (!needed.has(sn)) needed.set(sn, { isReachable: false, retry: new Retry(), screens: [] });
    follow(sn);
  }
}

/**
 * Keeps the plug-ins of the needed devices: they are loaded again after a lost connection, and know the screens of the
 * editor. Gives the function that ends this.
 */
export function followAssessPlugins(): () => void {
  const followAll = () => [...needed.keys()].forEach(follow);
  return stopAll(
    serviceConnectionAtom.subscribe(followAll),
    deviceManager.watchSection(DeviceStoreKey.baseInfo, follow),
    watchFields(useEditorStore, ['screenListModel'], () => [...needed.keys()].forEach(tellScreens)),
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
  tellScreens(sn);
}

function load(sn: string, device: NeededDevice): void {
  const loadAgain = () => needed.get(sn) === device && device.isReachable && load(sn, device);
  void loadAssessPlugin(sn, () => device.retry.later(loadAgain));
}

function forget(sn: string): void {
  needed.get(sn)?.retry.reset();
  needed.delete(sn);
}

/**
 * A plug-in gets its own device's shares, because the ids of outputs are unique within one device only. It gets each of
 * them once: a group lists the shares of its members again, and their outputs would be counted twice.
 */
function tellScreens(sn: string): void {
  const device = needed.get(sn);
  if (!device) return;
  const shares = useEditorStore
    .getState()
    .screenListModel.flatMap(({ isSuperScreen, deviceList }) => (isSuperScreen ? [] : deviceList))
    .flatMap((share) => (share.sn === sn ? [share.screenInfo] : []));
  const screens = keepSame(device.screens, shares);
  if (screens === device.screens) return;
  device.screens = screens;
  LayerAssessRuntime.getInstance().syncScreenCache(sn, screens, 'editor-screens');
}
