import { isSuccess } from '../../api/client/serviceReply';
import { getNodeClock } from '../../api/endpoints/nodeSettings';
import { DEFAULT_NODE_ID } from '../../foundation/config/pageKeys';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { ensureDeviceDataReady } from '../project/deviceActions';
import { toClockSections } from './clockSections';
import { deviceManager } from './DeviceManager';

/**
 * Gives the time and the time zone of a device. With `useCache` the stored values are enough, which are as old as the
 * last load of the device.
 */
export async function getDeviceClockInfo(sn: string, useCache = false) {
  const device = readDeviceBaseInfo(sn);
  if (!device) return undefined;
  if (useCache) {
    await ensureDeviceDataReady(sn);
    const stored = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.clockInfo);
    if (stored) return stored;
  }
  const store = deviceManager.beginReading(sn, [DeviceStoreKey.clockInfo, DeviceStoreKey.clockDiff]);
  const reply = await getNodeClock({ nodeId: device.nodeId ?? DEFAULT_NODE_ID }, { sn });
  if (!isSuccess(reply)) return undefined;
  store(toClockSections(reply.data));
  return reply.data;
}
