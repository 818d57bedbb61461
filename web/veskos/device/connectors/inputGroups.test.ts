/*
 * Checks how inputs are filtered, sorted and grouped. The first two tests pass lists straight to
 * the grouping functions, while the last one goes through the device store.
 */
import { expect, test } from 'vitest';
import { ModelId } from '../../foundation/enums/device';
import { InterfaceType, SignalState } from '../../foundation/enums/interface';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { deviceManager } from '../core/DeviceManager';
import { getDeviceInputGroups, getDeviceInputList } from './deviceInputs';
import { groupDeviceInputs, selectLinkedInterfaces } from './inputGroups';

/** Makes an input. The tens of its id are the number of its slot, and the units that of its connector. */
const input = (interfaceId: number, sourceInfo?: object, type = InterfaceType.HDMI_2_0) =>
  ({
    interfaceId,
    interfaceIdObj: { slotId: Math.floor(interfaceId / 10), connectorId: interfaceId % 10 },
    auxiliaryInfo: { connectorInfo: { type, interfaceType: 2, workMode: 0 } },
    linkInfo: { isLink: sourceInfo ? 1 : 0, sourceInfo },
  }) as InterfaceRecord;

const idsOf = (list: readonly InterfaceRecord[]) => list.map(({ interfaceId }) => interfaceId);

test('linked inputs are sorted, without those that come from the device itself', () => {
  const other = { identify: '00:00:99', sn: 'B' };
  // Each of these is the device's own in another way: by the end of its MAC address, by the whole
  // address in other letter case, and by serial number when the address is empty.
  const own = [{ identify: '00:00:1a' }, { identify: '02:00:00:00:00:1A' }, { identify: '', sn: 'A' }];
  // Input 12 names no source that could match the device, so it stays. Input 1 has no source and
  // is not linked at all.
  const list = [input(21, other), input(12, { identify: '' }), input(11, other), input(1)];
  const device = { sn: 'A', mac: '02:00:00:00:00:1A' };
  expect(idsOf(selectLinkedInterfaces([...list, ...own.map((source) => input(30, source))], device))).toEqual([
    11, 12, 21,
  ]);
});

test('own inputs are grouped by slot, and a controller hides its internal source', () => {
  // Even an empty source object makes input 13 a linked one, so it is missing from both results.
  const list = [input(21), input(12, undefined, InterfaceType.InterSource), input(11), input(13, {})];
  const groupsOf = (modelId: ModelId) => groupDeviceInputs(list, { modelId }, 'bySlot').map(({ list }) => idsOf(list));
  expect(groupsOf(ModelId.Fyrn3)).toEqual([[11, 12], [21]]);
  expect(groupsOf(ModelId.Zarn1)).toEqual([[11], [21]]);
});

test('a model with internal sources lists the signals of each group first, but not for the keys of a desk', () => {
  // The functions tested here read the interfaces from the store by serial number, so the list
  // must be stored first.
  GlobalInstances.getInstance().setDeviceManager(deviceManager);
  deviceManager.registerDevice('A');
  const withState = (record: InterfaceRecord, state: SignalState) => ({ ...record, state });
  const { noSignal, haveSignal, haveSignalCopy } = SignalState;
  deviceManager.updateDeviceStoreByKey('A', DeviceStoreKey.interfaceList, [
    ...[withState(input(10), noSignal), withState(input(11), haveSignal)],
    ...[withState(input(12, undefined, InterfaceType.InterSource), haveSignal), withState(input(13), haveSignalCopy)],
    ...[withState(input(20), noSignal), withState(input(21), haveSignal)],
  ]);
  // The type must not be 0, because a device without a type gets no groups.
  const groupsOf = (modelId: ModelId) =>
    getDeviceInputGroups({ sn: 'A', type: 1, modelId }).map(({ list }) => idsOf(list));
  // In slot 1 the inputs 11 and 13 have a signal and keep their order, 12 follows as the internal
  // source despite its signal, and 10 comes last.
  expect(groupsOf(ModelId.Selm2)).toEqual([
    [11, 13, 12, 10],
    [21, 20],
  ]);
  expect(groupsOf(ModelId.Fyrn3)).toEqual([
    [10, 11, 12, 13],
    [20, 21],
  ]);
  // All slots fall into one group here, and the order by connector stays even for the model that
  // puts signals first.
  expect(idsOf(getDeviceInputList({ sn: 'A', type: 1, modelId: ModelId.Selm2 }).data)).toEqual([
    10, 11, 12, 13, 20, 21,
  ]);
});
