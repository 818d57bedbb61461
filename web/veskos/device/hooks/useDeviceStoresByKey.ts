import { useMemo, useRef, useSyncExternalStore } from 'react';
import type { DeviceState } from '../../foundation/stores/deviceSections';
import type { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { currentDeviceManager } from '../../foundation/stores/readDeviceSections';
import { stopAll } from '../../foundation/utils/stopAll';

export interface DeviceStoreEntry<Data> {
  sn: string;
  data: Data | undefined;
}

type Selector<Key extends DeviceStoreKey, Data> = (section: NonNullable<DeviceState[Key]>) => Data;

/**
 * Gives one section of several devices, sorted by serial number. An entry stays the same object until its section
 * changes. The selector is called only for a section that has changed and has a value.
 */
export function useDeviceStoresByKey<Key extends DeviceStoreKey, Data = DeviceState[Key]>(
  snList: readonly string[],
  key: Key,
  // Without a selector, `Data` is the section itself.
  select: Selector<Key, Data> = (section) => section as Data,
): [entries: readonly DeviceStoreEntry<Data>[]] {
  const latestSelect = useRef(select);
  latestSelect.current = select;
  const snText = JSON.stringify(snList.toSorted());
  const { watch, read } = useMemo(
    () => followSections(JSON.parse(snText), key, (section) => latestSelect.current(section)),
    [snText, key],
  );
  return [useSyncExternalStore(watch, read)];
}

function followSections<Key extends DeviceStoreKey, Data>(snList: string[], key: Key, select: Selector<Key, Data>) {
  const manager = currentDeviceManager();
  let sections: unknown[] = [];
  let entries: readonly DeviceStoreEntry<Data>[] = snList.map((sn) => ({ sn, data: undefined }));
  /** Calls back for this section of a device only, so that the others need not be looked at for each of its changes. */
  function watchOne(sn: string, onChange: () => void) {
    let known = manager?.getDeviceStoreByKey(sn, key);
    return manager?.watchDevice(sn, () => {
      const section = manager.getDeviceStoreByKey(sn, key);
      if (section === known) return;
      known = section;
      onChange();
    });
  }
  return {
    watch: (onChange: () => void) => stopAll(...snList.flatMap((sn) => watchOne(sn, onChange) ?? [])),
    read() {
      const fresh = snList.map((sn) => manager?.getDeviceStoreByKey(sn, key));
      if (fresh.every((section, at) => section === sections[at])) return entries;
      entries = entries.map((entry, at) => {
        const section = fresh[at];
        if (section === sections[at]) return entry;
        return { sn: entry.sn, data: section === undefined || section === null ? undefined : select(section) };
      });
      sections = fresh;
      return entries;
    },
  };
}
