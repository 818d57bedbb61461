import { DeviceBusinessState } from '../../foundation/enums/device';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { deviceManager } from '../core/DeviceManager';

/**
 * Has each change of a layer specification begin at 0 per cent. The end of the last one is still stored, and by that
 * the device would seem to restart already. Returns a function that stops this.
 */
export function followLayerModes(): () => void {
  const changing = new Set<string>();
  return deviceManager.watchSection(Key.baseInfo, (sn, device) => {
    if (device?.status !== DeviceBusinessState.layerModeSwitch) changing.delete(sn);
    else if (!changing.has(sn)) {
      changing.add(sn);
      deviceManager.deriveSection(sn, Key.layerModeProgress, () => ({ rate: 0 }));
    }
  });
}
