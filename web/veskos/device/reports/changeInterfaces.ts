import type { Change } from '../../foundation/stores/change';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { withOwner } from '../connectors/withOwner';
import { deviceManager } from '../core/DeviceManager';
import { trackSignalChanges } from './failoverCases';
import { changeNamed } from './listChanges';
import { mergeReported, type Patch } from './mergeReported';
import { aboutSection, type BodySchema, oneOrMany } from './readReport';
import { repeatOnCards } from './repeatOnCards';

export type Interfaces = readonly InterfaceRecord[];

/**
 * Changes the interfaces of a device. The traces of lost signals follow, so reports that can change signals have to go
 * through this function.
 */
export function changeInterfaces(sn: string, change: Change<Interfaces>): void {
  const before = readDeviceInterfaceList(sn);
  deviceManager.changeDeviceSection(sn, Key.interfaceList, (old) => withOwner(sn, change(old)));
  const now = readDeviceInterfaceList(sn);
  const changed = now.filter((record) => !before.includes(record));
  if (changed.length > 0) trackSignalChanges(sn, before, changed);
  // The cards are read by a request of their own. If the device changes between the two, only the interfaces are new.
  else repeatOnCards(sn);
}

/** Makes a handler for a report whose entries each contain some fields of one interface. */
export const setsInterfaces = <Entry extends { interfaceId: number }>(
  entry: BodySchema<Entry>,
  toPatch: (entry: Entry, old: InterfaceRecord) => Patch<InterfaceRecord>,
) =>
  aboutSection(Key.interfaceList, oneOrMany(entry), (sn, entries) =>
    changeInterfaces(sn, (list) =>
      changeNamed(list, 'interfaceId', entries, (old, one) => mergeReported(old, toPatch(one, old))),
    ),
  );
