// The main page's side of the companion's management window, which loads no device by itself.
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { deviceManager } from '../../device/core/DeviceManager';
import { isVirtualDevice } from '../../device/project/projectMembers';
import { ModelId } from '../../foundation/enums/device';
import { logger } from '../../foundation/logging/logger';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceSubcardList } from '../../foundation/stores/readDeviceSections';
import { watchFields } from '../../foundation/stores/storeFields';
import type { DeviceRecord } from '../../foundation/types/device';
import { stopAll } from '../../foundation/utils/stopAll';
import { beforeNextPaint, takeChangedFields } from '../mirror/sendChanges';
import { type PlugInDevice, PlugInModelTag } from '../stores/plugInModel';
import type { MessageToPlugIn } from '../windows/windowMessages';
import { afterEachCut, listenToPlugIn, windowMessenger } from '../windows/windowMessengers';

/** Sends a message to the companion's management window, if that is open. */
export async function pushToCompanionShell(message: MessageToPlugIn): Promise<void> {
  try {
    await windowMessenger.sendMessageToPlugIn(message);
  } catch (error) {
    logger.warn('[companion-shell] 向 Companion 推送失败', { tag: message.tag, error });
  }
}

/**
 * Tells the management window of the project, its devices and the small desks: of all once it is ready, and then of
 * each change. Gives the function that ends it.
 */
export function feedCompanionWindow(): () => void {
  let sent = {};
  // A window that has outlived a reload of this page keeps its devices until they are known here again.
  let isKnown = false;
  const { request, cancel } = beforeNextPaint(() => {
    isKnown ||= useDeviceListStore.getState().deviceList.length > 0;
    if (!isKnown) return;
    for (const [tag, data] of Object.entries(takeChangedFields(sent, readLists()) ?? {})) {
      void pushToCompanionShell({ tag, data } as MessageToPlugIn);
    }
  });
  function tellAll(): void {
    sent = {};
    request();
  }
  return stopAll(
    cancel,
    listenToPlugIn({
      ready() {
        isKnown = true;
        tellAll();
      },
    }),
    afterEachCut(tellAll),
    watchFields(useDeviceListStore, ['deviceList', 'allDeviceList', 'virtualDeviceList'], request),
    watchFields(useProjectDeviceStore, ['project'], request),
    deviceManager.watchSection(DeviceStoreKey.subcardList, request),
  );
}

function readLists() {
  const { deviceList, allDeviceList } = useDeviceListStore.getState();
  const minis = allDeviceList.filter(({ modelId }) => modelId === ModelId.OrlanMini).map(toPlugInDevice);
  const { project } = useProjectDeviceStore.getState();
  return {
    [PlugInModelTag.projectTag]: {
      identify: project?.identify ?? '',
      name: project?.name ?? '',
      // Without a project, only small desks can be listed.
      menu: project || minis.length === 0 ? 'device' : 'orlanmini',
      type: '',
    },
    [PlugInModelTag.deviceTag]: deviceList.filter(({ modelId }) => modelId !== ModelId.OrlanMini).map(toPlugInDevice),
    [PlugInModelTag.miniDeviceListTag]: minis,
  };
}

function toPlugInDevice(device: DeviceRecord): PlugInDevice {
  const { sn, deviceName, ip, port, protocol, nodeId, modelId, online, neutral } = device;
  return {
    sn,
    deviceName,
    ip,
    port,
    protocol,
    nodeId,
    modelId,
    online,
    neutral,
    isVirtual: isVirtualDevice(sn),
    subcards: readDeviceSubcardList(sn).map(({ name }) => ({ name })),
  };
}
