import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { getDeviceInputGroups, getLinkedInterfaces } from '../../device/connectors/deviceInputs';
import { withOriginSignal } from '../../device/connectors/withOriginSignal';
import { deviceManager } from '../../device/core/DeviceManager';
import { BizDataTag } from '../../foundation/enums/messages';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { stopAll } from '../../foundation/utils/stopAll';
import type { ConsoleWorkerBridge } from '../../worker/ConsoleWorkerBridge';
import type { DeskInput, WorkerSourcesModel } from '../../worker/modelTypes';
import { beforeNextPaint, onlyChanges } from './sendChanges';

type DeviceSources = WorkerSourcesModel['inputInterfaceList'][number];

/** Sends the inputs of all devices, from which a key makes new layers. Linked inputs come first. */
export function mirrorSources(bridge: ConsoleWorkerBridge): () => void {
  const send = onlyChanges((inputInterfaceList: readonly DeviceSources[]) =>
    bridge.sendBizData(BizDataTag.sourcesModel, { inputInterfaceList }),
  );
  /** The entries of the devices. Each is kept until the device's inputs change, so that the others cost nothing. */
  const known = new Map<string, { madeOf: readonly unknown[]; entry: DeviceSources }>();

  function toEntry(device: DeviceRecord): DeviceSources {
    const { sn, type, modelId, mac } = device;
    const madeOf = [readDeviceInterfaceList(sn), type, modelId, mac];
    const linked = getLinkedInterfaces(sn).map(withOriginSignal);
    const old = known.get(sn);
    // What there is to know of shared inputs changes with the lists of other devices.
    if (linked.length === 0 && old?.madeOf.every((part, at) => part === madeOf[at])) return old.entry;
    const [first = { list: [] }, ...others] = getDeviceInputGroups(device);
    const groups = [{ list: [...linked, ...first.list] }, ...others];
    const entry = { sn, signalGroups: groups.map(({ list }) => ({ list: list.map(toDeskInput) })) };
    known.set(sn, { madeOf, entry });
    return entry;
  }

  const { request, cancel } = beforeNextPaint(() => send(useDeviceListStore.getState().deviceList.map(toEntry)));
  request();
  return stopAll(
    cancel,
    useDeviceListStore.subscribe(request),
    deviceManager.watchSection(DeviceStoreKey.interfaceList, request),
  );
}

/**
 * Reduces an input for the worker. The size is that of the signal now or, without one, that of the last. So it changes
 * less often than the signal.
 */
function toDeskInput(input: InterfaceRecord): DeskInput {
  const { interfaceId, sn, general, actualThumbTiming: actual, presetThumbTiming: preset } = input;
  const { width, height } = actual?.width && actual.height ? actual : preset;
  return { interfaceId, sn, general: { name: general.name }, presetThumbTiming: { width, height } };
}
