import { useDeviceDataStore } from '../../api/stores/deviceData';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { type KnownDevice, registerDeviceDirectory } from '../../foundation/instances/currentDevice';
import { logger } from '../../foundation/logging/logger';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';
import { forgetDeviceToken, getCachedDeviceToken, getDeviceToken } from './accessToken';
import { deviceManager } from './DeviceManager';

/**
 * Gives the part of a device's record that the request layer needs. The token is looked up only when it is read,
 * because every request searches the whole list of devices.
 */
const toKnownDevice = ({ sn, ip, port, protocol, deviceName, modelId, projectInfo }: DeviceRecord): KnownDevice => ({
  sn,
  ip,
  port,
  protocol,
  deviceName,
  modelId,
  projectInfo,
  get token() {
    return getCachedDeviceToken(sn);
  },
});

/**
 * Tells the request layer the addresses and tokens of the devices, which that layer cannot look up by itself. Returns a
 * function that withdraws them.
 */
export function offerDevicesToRequests(): () => void {
  let listed: { records: readonly DeviceRecord[]; devices: KnownDevice[] } = { records: [], devices: [] };

  return registerDeviceDirectory({
    getCurrentDevice() {
      const { deviceDataModel } = useDeviceDataStore.getState();
      return deviceDataModel && toKnownDevice(deviceDataModel);
    },
    listDevices() {
      const records = useDeviceListStore.getState().allDeviceList;
      if (records !== listed.records) listed = { records, devices: records.map(toKnownDevice) };
      return listed.devices;
    },
    async getDeviceToken(sn) {
      const device = readDeviceBaseInfo(sn);
      return device ? getDeviceToken(device) : '';
    },
    dropRefusedToken(token) {
      const sn = deviceManager.getDeviceSNList().find((one) => getCachedDeviceToken(one) === token);
      if (!sn) return;
      logger.warn('[accessToken] the device no longer accepts its login', { sn });
      forgetDeviceToken(sn);
      deviceManager.loadLater(sn);
    },
  });
}
