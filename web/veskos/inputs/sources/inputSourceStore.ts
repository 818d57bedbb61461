import { create } from 'zustand';
import { isEqual, keepIfEqual } from '../../../common/isEqual';
import { isLinked } from '../../device/connectors/inputGroups';
import { deviceManager } from '../../device/core/DeviceManager';
import { pageStorage } from '../../foundation/storage/pageStorage';
import { eachAfterBatch } from '../../foundation/stores/changeBatch';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { stopAll } from '../../foundation/utils/stopAll';
import { type LibrarySource, toSourceKey } from './librarySource';
import { listDeviceSources } from './listDeviceSources';
import { InputListMode } from './sortInputInterfaces';
import { type LibraryGroup, normalizeSourceGroups } from './sourceGroups';

export interface DeviceSources {
  sources: readonly LibrarySource[];
  groups: readonly LibraryGroup[];
}

interface InputSourceState {
  mode: InputListMode;
  /**
   * The sources of each device, by serial number. They follow the devices' sections, and what has not changed stays the
   * same object.
   */
  inputInterfaceList: Readonly<Record<string, DeviceSources | undefined>>;
}

const MODE_KEY = 'input-list-mode';

/** @owner stores */
export const useInputSourceStore = create<InputSourceState>(() => ({
  mode: Object.values(InputListMode).find((mode) => mode === pageStorage.getItem(MODE_KEY)) ?? InputListMode.SLOT,
  inputInterfaceList: {},
}));

export function setInputListMode(mode: InputListMode): void {
  pageStorage.setItem(MODE_KEY, mode);
  useInputSourceStore.setState({ mode });
  refreshAll();
}

/** Keeps the lists of sources in step with the devices. Gives the function that ends it. */
export function startInputSources(): () => void {
  refreshAll();
  const refreshLater = eachAfterBatch(refresh);
  const sections = [Key.inputSourceGroupList, Key.xml, Key.sourceBackup];
  const known = new Map<string, unknown[]>();
  return stopAll(
    ...sections.map((key) => deviceManager.watchSection(key, refreshLater)),
    deviceManager.watchSection(Key.baseInfo, (sn, device) => {
      // Only these facts about a device change its sources. Its name and its state change far more often.
      const facts = [device?.modelId, device?.type, device?.mac];
      if (isEqual(known.get(sn), facts)) return;
      known.set(sn, facts);
      refreshLater(sn);
    }),
    deviceManager.watchSection(Key.interfaceList, eachAfterBatch(refreshWithReceivers)),
    () => useInputSourceStore.setState({ inputInterfaceList: {} }),
  );
}

const refreshAll = () => deviceManager.getDeviceSNList().forEach(refresh);

/** Lists the sources of a device anew, and those of the devices that show its inputs. */
function refreshWithReceivers(sn: string): void {
  const receivers = deviceManager.getDeviceSNList().filter((other) => readDeviceInterfaceList(other).some(isLinked));
  new Set([sn, ...receivers]).forEach(refresh);
}

function refresh(sn: string): void {
  const { mode, inputInterfaceList } = useInputSourceStore.getState();
  const { [sn]: old, ...others } = inputInterfaceList;
  const device = deviceManager.getDeviceStoreByKey(sn, Key.baseInfo);
  const known = new Map(old?.sources.map((source) => [toSourceKey(source), source]));
  const next =
    device &&
    keepIfEqual(old, {
      sources: listDeviceSources(device, mode).map((source) => keepIfEqual(known.get(toSourceKey(source)), source)),
      groups: normalizeSourceGroups(deviceManager.getDeviceStoreByKey(sn, Key.inputSourceGroupList) ?? []),
    });
  if (next !== old) useInputSourceStore.setState({ inputInterfaceList: next ? { ...others, [sn]: next } : others });
}
