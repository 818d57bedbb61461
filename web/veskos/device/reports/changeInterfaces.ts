import type { Change } from '../../foundation/stores/change';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { withOwner } from '../connectors/withOwner';
import { deviceManager } from '../core/DeviceManager';
import { changeConnectors } from './changeConnectors';
import { trackSignalChanges } from './failoverCases';
import { changeNamed } from './listChanges';
import { mergeReported, type Patch } from './mergeReported';
import { aboutSection, type BodySchema, oneOrMany } from './readReport';

export type Interfaces = readonly InterfaceRecord[];

/**
 * Changes these interfaces of a device. The connectors of its cards and the traces of lost signals follow, so reports
 * that can change names or signals have to go through this function.
 *
 * The connectors follow even when the interfaces are already as reported. Both are read from the device by requests of
 * their own, and when the device changes between these, only the interfaces come with the new values.
 */
export function changeInterfaces(
  sn: string,
  named: readonly { interfaceId: number }[],
  change: Change<Interfaces>,
): void {
  const before = readDeviceInterfaceList(sn);
  deviceManager.changeDeviceSection(sn, Key.interfaceList, (old) => withOwner(sn, change(old)));
  const ids = new Set(named.map(({ interfaceId }) => interfaceId));
  const now = readDeviceInterfaceList(sn);
  changeConnectors(
    sn,
    now.filter(({ interfaceId }) => ids.has(interfaceId)),
  );
  if (now === before) return;
  const changed = now.filter((record) => !before.includes(record));
  if (changed.length > 0) trackSignalChanges(sn, before, changed);
}

/** Makes a handler for a report whose entries each contain some fields of one interface. */
export const setsInterfaces = <Entry extends { interfaceId: number }>(
  entry: BodySchema<Entry>,
  toPatch: (entry: Entry, old: InterfaceRecord) => Patch<InterfaceRecord>,
) =>
  aboutSection(Key.interfaceList, oneOrMany(entry), (sn, entries) =>
    changeInterfaces(sn, entries, (list) =>
      changeNamed(list, 'interfaceId', entries, (old, one) => mergeReported(old, toPatch(one, old))),
    ),
  );
