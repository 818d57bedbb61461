import { isEqual } from '../../../common/isEqual';
import { deviceManager } from '../../device/core/DeviceManager';
import { BizDataTag } from '../../foundation/enums/messages';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { stopAll } from '../../foundation/utils/stopAll';
import type { ConsoleWorkerBridge } from '../../worker/ConsoleWorkerBridge';
import { beforeNextPaint } from './sendChanges';

/**
 * The sections of the devices that a module of the worker reads. Every section that is named here is copied whenever it
 * changes, so there are no others.
 */
const MIRRORED_SECTIONS = [
  ...[DeviceStoreKey.xml],
  ...[DeviceStoreKey.interfaceList, DeviceStoreKey.pictureList, DeviceStoreKey.liveBkgSourceList],
];

/** Sends each of these sections for the devices on which it has changed. Gives the function that ends it. */
export function syncDeviceStoresToWorker(bridge: ConsoleWorkerBridge): () => void {
  const changed = new Map(MIRRORED_SECTIONS.map((key) => [key, new Set(deviceManager.getDeviceSNList())]));

  const { request, cancel } = beforeNextPaint(() => {
    for (const [key, snSet] of changed) {
      if (snSet.size === 0) continue;
      const entries = [...snSet].map((sn) => ({ sn, data: readPlainSection(sn, key) }));
      snSet.clear();
      bridge.sendBizData(BizDataTag.deviceManager, { [key]: entries });
    }
  });
  request();

  const lastInterfaces = new Map(deviceManager.getDeviceSNList().map((sn) => [sn, readDeviceInterfaceList(sn)]));
  /**
   * Whether only signals have changed, of which the worker needs nothing here. They come and go all the time, and the
   * lists are large.
   */
  function isOnlySignalChange(sn: string): boolean {
    const [old, now] = [lastInterfaces.get(sn), readDeviceInterfaceList(sn)];
    lastInterfaces.set(sn, now);
    return old?.length === now.length && now.every((one, at) => one === old[at] || isAlikeToKeys(one, old[at]));
  }

  const watch = (key: DeviceStoreKey) =>
    deviceManager.watchSection(key, (sn) => {
      if (key === DeviceStoreKey.interfaceList && isOnlySignalChange(sn)) return;
      changed.get(key)?.add(sn);
      request();
    });
  return stopAll(cancel, ...MIRRORED_SECTIONS.map(watch));
}

const FIELDS_OF_KEYS = ['interfaceId', 'interfaceIdObj', 'general', 'linkInfo', 'crops', 'cutout'] as const;

const isAlikeToKeys = (a: InterfaceRecord, b: InterfaceRecord | undefined) =>
  FIELDS_OF_KEYS.every((field) => isEqual(a[field], b?.[field]));

const readPlainSection = (sn: string, key: DeviceStoreKey) =>
  key === DeviceStoreKey.xml ? { data: readDeviceXml(sn)?.data } : deviceManager.getDeviceStoreByKey(sn, key);
