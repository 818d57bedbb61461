import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceDataLoadList } from '../../foundation/stores/readDeviceSections';

/**
 * Says whether the layers of a device have been loaded. Until then the page shows none, whatever the device has, and
 * nothing that depends on what the operator sees may be done.
 */
export const areLayersKnown = (sn: string) => readDeviceDataLoadList(sn).includes(DeviceStoreKey.layerList);
