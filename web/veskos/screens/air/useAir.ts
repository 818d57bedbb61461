import { deviceManager } from '../../device/core/DeviceManager';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';

/** Calls back when the layers of any device change, and with them what is on air. Gives the function that ends it. */
export const watchAir = (onChange: () => void) => deviceManager.watchSection(DeviceStoreKey.layerList, onChange);
