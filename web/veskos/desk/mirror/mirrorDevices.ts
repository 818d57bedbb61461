/*
 * Keeps the worker's picture of the devices up to date. A change in the device list, the device
 * data, a token or a feature description asks for the same round, which reads everything afresh
 * instead of tracking what has changed. The round then offers three messages: the project's
 * devices with the selected one, the small consoles, and the features of those consoles.
 */
import { useDeviceDataStore } from '../../api/stores/deviceData';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { getCachedDeviceToken, tokenEvents } from '../../device/core/accessToken';
import { deviceManager } from '../../device/core/DeviceManager';
import { isVirtualDevice } from '../../device/project/projectMembers';
import { ModelId } from '../../foundation/enums/device';
import { BizDataTag } from '../../foundation/enums/messages';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';
import { stopAll } from '../../foundation/utils/stopAll';
import type { ConsoleWorkerBridge } from '../../worker/ConsoleWorkerBridge';
import type { BizData, WorkerDevice } from '../../worker/modelTypes';
import { reduceOrlanMiniFeature } from '../../worker/reduceOrlanMiniFeature';
import { beforeNextPaint, onlyChanges } from './sendChanges';

/** Sends the addresses, tokens and states of the project's devices, and what the small consoles can do. */
export function mirrorDevices(bridge: ConsoleWorkerBridge): () => void {
  // Each tag has an `onlyChanges` of its own, so that a message is compared with the last one of
  // its kind and not with another list.
  const sender = <Tag extends keyof BizData>(tag: Tag) =>
    onlyChanges((data: BizData[Tag]) => bridge.sendBizData(tag, data));
  const sendDevices = sender(BizDataTag.deviceTag);
  const sendMinis = sender(BizDataTag.orlanminiDeviceListTag);
  const sendMiniFeatures = sender(BizDataTag.miniFeatureXmlMapTag);

  const { request, cancel } = beforeNextPaint(() => {
    const { deviceList } = useDeviceListStore.getState();
    const currentSn = useDeviceDataStore.getState().selectDeviceKey;
    sendDevices({ deviceList: deviceList.map(toWorkerDevice), currentSn });
    const { minis, features } = readSmallConsoles();
    sendMinis(minis.map(toWorkerDevice));
    sendMiniFeatures(features);
  });
  // The subscriptions tell only of later changes, so the first round is asked for here.
  request();

  return stopAll(
    cancel,
    useDeviceListStore.subscribe(request),
    useDeviceDataStore.subscribe(request),
    tokenEvents.on('change', request),
    deviceManager.watchSection(DeviceStoreKey.xml, request),
  );
}

/** Reads the small consoles on the network, and what each can do, in a form that can be sent. */
export function readSmallConsoles() {
  // Searches `allDeviceList`, not the `deviceList` that the message about the project's devices is
  // made from.
  const minis = useDeviceListStore.getState().allDeviceList.filter(({ modelId }) => modelId === ModelId.OrlanMini);
  return {
    minis,
    features: Object.fromEntries(minis.map(({ sn }) => [sn, reduceOrlanMiniFeature(readDeviceXml(sn))])),
  };
}

/**
 * Picks the fields by name, so a change in another field of the record alters nothing that is
 * sent. The token and the virtual mark are looked up by sn in each round, which is why a changed
 * token has to ask for one.
 */
function toWorkerDevice(device: DeviceRecord): WorkerDevice {
  const { sn, ip, port, protocol, deviceName, modelId, mode, projectInfo, status, subStatus, online } = device;
  return {
    sn,
    ip,
    port,
    protocol,
    deviceName,
    modelId,
    mode,
    projectInfo,
    status,
    subStatus,
    online,
    authorization: getCachedDeviceToken(sn),
    isVirtual: isVirtualDevice(sn),
  };
}
