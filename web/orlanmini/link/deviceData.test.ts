/*
 * Checks how device reports, lever reports and the console's computer name end up in state that
 * the page shares. The first two tests feed reports to the handlers and read the result back from
 * the mini page store, which is reset before each test. The last one stubs `window` with a small
 * bridge and follows the name into the configuration singleton, which that reset does not touch.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { ConfigManage } from '../../veskos/foundation/config/runtimeConfig';
import { FadeLever } from '../../veskos/foundation/enums/deskConfig';
import { ModelId } from '../../veskos/foundation/enums/device';
import { type SmallDesk, useMiniPageStore } from '../stores/miniPageStore';
import { onTbarToleranceReport } from './deskLevers';
import { loadPcUuid } from './loadPcUuid';
import { type MiniDeviceEntry, markOfflineMiniDevices, syncServiceDeviceList } from './serviceDevices';

const read = useMiniPageStore.getState;
// The `true` replaces the whole state instead of merging, so keys that a test added do not reach
// the next one.
beforeEach(() => useMiniPageStore.setState(useMiniPageStore.getInitialState(), true));

const entry = (SN: string, online: boolean, others: Partial<MiniDeviceEntry> = {}): MiniDeviceEntry => ({
  SN,
  online,
  modelId: ModelId.Fyrn3,
  deviceName: '',
  ip: '',
  ...others,
});

/**
 * Feeds one report through both steps, offline marking first. The translator returns the message
 * id itself, so a default name shows up as its id.
 */
function report(...entries: MiniDeviceEntry[]): void {
  markOfflineMiniDevices(entries, ({ id }) => id);
  syncServiceDeviceList(entries);
}

test('a device that leaves is no longer offered, but keeps its name until it is back', () => {
  report(entry('A', true, { deviceName: 'Left', ip: '10.0.0.1' }), entry('B', true, { deviceName: 'Right' }));
  report(entry('A', false), entry('C', false), entry('M', true, { modelId: ModelId.OrlanMini }));
  // B is missing from the second report and still stays listed: only a device reported as offline
  // leaves.
  expect(read().deviceBaseList.map(({ sn }) => sn)).toEqual(['B']);
  expect(read().offlineDevices).toEqual({
    A: { deviceName: 'Left', ip: '10.0.0.1' },
    C: { deviceName: 'device-default-name-system', ip: '' },
  });
  // A keeps the name it had when it left, not the one in a later offline entry, while C's return
  // removes its record.
  report(entry('A', false, { deviceName: 'Other' }), entry('C', true));
  expect(read().offlineDevices).toEqual({ A: { deviceName: 'Left', ip: '10.0.0.1' } });

  const { deviceBaseList } = read();
  report(entry('M', false, { modelId: ModelId.OrlanMini }));
  // `toBe` compares identity: a report about a small desk alone must leave the very same array in
  // place.
  expect(read().deviceBaseList).toBe(deviceBaseList);
});

test('a reported sensitivity is that of the lever which its own desk has, not the selected one', () => {
  const desks = [{ sn: 'bar' }, { sn: 'fader', fadeLever: FadeLever.fader }] as SmallDesk[];
  const levels = [0, 1, 2].map((index) => ({ index, tolerance: 3 }));
  // Both desks start with the same array, so a handler that changed entries in place would show up
  // under both.
  useMiniPageStore.setState({
    orlanminiDeviceList: desks,
    selectedMiniDeviceDetail: desks[0],
    miniTbarTolerance: { bar: levels, fader: levels },
  });
  const tell = (sn: string, protocolData: object) => onTbarToleranceReport({ protocolHeader: { sn }, protocolData });
  for (const sn of ['bar', 'fader', 'unread']) tell(sn, { tolerance: 5 });
  // A report without a tolerance keeps the known value, so the bar's first lever stays at 5.
  tell('bar', {});
  const readLevels = (sn: string) => read().miniTbarTolerance[sn]?.map(({ tolerance }) => tolerance);
  expect(['bar', 'fader', 'unread'].map(readLevels)).toEqual([[5, 3, 3], [3, 5, 3], undefined]);
});

test('the console keeps the name of the computer, and gets one where it has none', async () => {
  onTestFinished(() => void vi.unstubAllGlobals());
  vi.stubGlobal('window', {});
  await expect(loadPcUuid()).rejects.toThrow('Orlan Mini 子窗缺少 pcuuid IPC 能力');
  let kept = '';
  const desktopBridge = {
    orlanminiGetPCUUID: async () => kept,
    async orlanminiSetPCUUID(uuid: string) {
      kept = uuid;
    },
  };
  vi.stubGlobal('window', { desktopBridge });
  await loadPcUuid();
  const first = kept;
  // The second load must find the kept name and leave it, hence the comparison with `first`.
  await loadPcUuid();
  expect([first !== '', kept, ConfigManage.getInstance().getPCUUID()]).toEqual([true, first, first]);
});
