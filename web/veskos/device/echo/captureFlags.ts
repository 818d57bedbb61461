import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { currentDeviceManager } from '../../foundation/stores/readDeviceSections';

/** By serial number. A capture is long work, of which a device does one at a time. */
export const getDeviceCaptureFlags = () =>
  new Map(
    useDeviceListStore.getState().deviceList.map(({ sn, online, status }) => [
      sn,
      {
        captureDisabled: !online || status !== DeviceBusinessState.businessFree,
        sourceEchoSwitch: currentDeviceManager()?.getDeviceStoreByKey(sn, DeviceStoreKey.sourceEchoSwitch) === OnOff.on,
      },
    ]),
  );
