import { deviceManager } from '../device/core/DeviceManager';
import { withScreenGuid } from '../device/layerRules/layerScreenKey';
import { changeEach } from '../device/reports/listChanges';
import { DeviceStoreKey } from '../foundation/stores/deviceStoreKey';

/**
 * Puts layers that name only the id of their screen onto it when they were read before the screens of their device.
 * Gives the function that ends this.
 */
export const placeLayersOnNewScreens = () =>
  deviceManager.watchSection(DeviceStoreKey.screenList, (sn) =>
    deviceManager.deriveSection(sn, DeviceStoreKey.layerList, (layers) =>
      changeEach(layers, (layer) => withScreenGuid(layer, sn)),
    ),
  );
