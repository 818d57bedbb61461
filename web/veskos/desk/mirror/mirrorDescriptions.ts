/*
 * Copies the devices' feature descriptions to the worker. Every device that the manager lists goes
 * out at the start, and after that only those whose description has changed since the last batch.
 */
import { deviceManager } from '../../device/core/DeviceManager';
import { BizDataTag } from '../../foundation/enums/messages';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { stopAll } from '../../foundation/utils/stopAll';
import type { ConsoleWorkerBridge } from '../../worker/ConsoleWorkerBridge';
import { beforeNextPaint } from './sendChanges';

/** Sends the feature descriptions of the devices, each as its plain map. Gives the function that ends it. */
export function mirrorDescriptions(bridge: ConsoleWorkerBridge): () => void {
  const changed = new Set(deviceManager.getDeviceSNList());
  const { request, cancel } = beforeNextPaint(() => {
    // Read only now, so a device that has changed several times is sent once, with its latest
    // description.
    const descriptions = Object.fromEntries([...changed].map((sn) => [sn, readDeviceXml(sn)?.data]));
    changed.clear();
    bridge.sendBizData(BizDataTag.deviceDescriptions, descriptions);
  });
  request();
  // Cancelling keeps a batch that still waits from being sent after the end.
  return stopAll(
    cancel,
    deviceManager.watchSection(DeviceStoreKey.xml, (sn) => {
      changed.add(sn);
      request();
    }),
  );
}
