import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { currentDeviceManager } from '../../foundation/stores/readDeviceSections';
import { isForbidden } from '../capabilities/obstacles';

/**
 * Tells by serial number whether a device can take a capture now and whether it sends live pictures of its sources. A
 * capture is long work, and a device does only one such work at a time.
 */
export const getDeviceCaptureFlags = () =>
  new Map(
    useDeviceListStore.getState().deviceList.map((device) => [
      device.sn,
      {
        captureDisabled: isForbidden('upkeep', device),
        sourceEchoSwitch:
          currentDeviceManager()?.getDeviceStoreByKey(device.sn, DeviceStoreKey.sourceEchoSwitch) === OnOff.on,
      },
    ]),
  );
