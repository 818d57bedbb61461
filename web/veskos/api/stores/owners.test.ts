/*
 * Ends owners the way the program does, by changing the device list, the open project or the
 * connection state, to which the owners module subscribes when it is imported. These stores
 * outlive a single test, so the device tests first set the list that they start from. Each test
 * then registers state, causes an ending and looks at what is left.
 */
import { expect, onTestFinished, test } from 'vitest';
import { createStore } from 'zustand/vanilla';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { createAtom } from '../../foundation/stores/atom';
import type { DeviceRecord } from '../../foundation/types/device';
import { useDeviceListStore } from './deviceListStore';
import { atEnd, ownedBy } from './owners';
import { useProjectDeviceStore } from './projectDevices';
import { serviceConnectionAtom } from './serviceConnection';
import { lasting } from './terms';

const { free, isApplyRestore } = { free: 0 as DeviceBusinessState, ...DeviceBusinessState };
const list = (...devices: [sn: string, status?: DeviceBusinessState][]) =>
  useDeviceListStore.setState({ deviceList: devices.map(([sn, status = free]) => ({ sn, status }) as DeviceRecord) });

test.for<[string, () => void]>([
  ['leaves the project', () => list(['B'])],
  ['gets a backup of another console', () => list(['A', isApplyRestore], ['B'])],
])('what belongs to a device ends when it %s, and that of the others stays', ([, end]) => {
  // Comes before anything is registered, since this change may itself end devices that the row
  // before left in another state.
  list(['A'], ['B']);
  // 'AB 1' has to stay: a key belongs to 'A' only if it is 'A' or begins with 'A' and a space.
  const map = ownedBy('device', new Map(['A', 'A 1', 'AB 1', 'B 1'].map((key) => [key, 0])));
  const set = ownedBy('device', new Set(['A 1', 'B 1']));
  const things = ownedBy('device', createAtom('things', [{ sn: 'A' }, { sn: 'B' }]));
  // Filled only after it is registered, because `ownedBy` notes the value found at that moment as
  // the one to go back to.
  const thing = ownedBy('device', createAtom<{ sn: string } | undefined>('thing', undefined));
  thing.set({ sn: 'A' });
  const store = ownedBy(
    'device',
    createStore(() => ({ bySn: {} as Record<string, number>, open: undefined as { sn: string } | undefined })),
  );
  store.setState({ bySn: { 'A 1': 1, B: 2 }, open: { sn: 'A' } });
  end();
  expect([[...map.keys()], [...set], things.get(), thing.get()]).toEqual([
    ['AB 1', 'B 1'],
    ['B 1'],
    [{ sn: 'B' }],
    undefined,
  ]);
  expect(store.getState()).toEqual({ bySn: { B: 2 }, open: undefined });
});

test('what is begun at the end of the old contents of a device belongs to the new ones', () => {
  list(['A']);
  const begun: (() => boolean)[] = [];
  // The device's term is ended by the first callback in the set, and sets are walked in the order
  // of adding. So this one runs when the new term already counts. It is removed after the test
  // because the set is shared.
  onTestFinished(atEnd('device', (sn) => void begun.push(lasting(sn))));
  list(['A', isApplyRestore]);
  expect(begun.map((isSame) => isSame())).toEqual([true]);
});

test('what belongs to the project or the connection ends with that', () => {
  // An ending empties the set completely: 'x' goes too, although it was there before the
  // registration.
  const owned = (['project', 'connection'] as const).map((owner) => ownedBy(owner, new Set(['x'])).add('y'));
  const readSizes = () => owned.map(({ size }) => size);
  // Another `identify` is what ends the project. The connection's set keeps both entries until the
  // connection is lost.
  useProjectDeviceStore.setState({ project: { identify: 'next', name: '', snList: [] } as never });
  expect(readSizes()).toEqual([0, 2]);
  serviceConnectionAtom.set({ state: 'lost' });
  expect(readSizes()).toEqual([0, 0]);
});
