/*
 * Tests the config-file, plug-in, channel-label, folder-browser and disk-dialog code against a
 * simulated service that `connectPage` provides anew for each test. A test changes the service's
 * state or plants a fault, runs the code, and then compares the result with what the service holds
 * or was asked. The spy on `service.answer` shows the requests themselves, which matters where a
 * right result could also come from a wrong or missing request.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { connectPage } from '../../../../tests/support/connectedPage';
import { makeFolder } from '../../../../tests/support/isolatedRun';
import { createAtom } from '../../foundation/stores/atom';
import type { AudioChannel } from '../../foundation/types/interfaceAudio';
import { renameDanteChannel } from '../stores/danteChannelLabel';
import { createDiskDialog } from '../stores/diskDialog';
import { createFolderBrowser } from '../stores/folderBrowser';
import { fetchDeviceConfigFiles } from './nodeSettings';
import { fetchCompanionPluginStatus } from './plugins';

const [A, B, BOX] = ['SIM30006A', 'SIM30006B', 'SIM25116A'];

test('a refused feature listing is asked for once more', async () => {
  const { service } = await connectPage();
  const answer = vi.spyOn(service, 'answer');
  // The fault counts for one request only, so the first listing is refused and the second one can
  // succeed.
  service.faults.add({ kind: 'refusal', code: 1, endpoint: 'GET node/config-file', times: 1 });
  expect((await fetchDeviceConfigFiles({ sn: A })).data).toContain('deviceconfig/device/feature.xml');
  // The second request is no plain repeat: `para` falls from 1 to 0, while the node stays the
  // same.
  expect(answer.mock.calls.map(([{ query }]) => String(query))).toEqual(['nodeId=1&para=1', 'nodeId=1&para=0']);
});

test('plug-in fields are filled for the picked devices that answer', async () => {
  const { service, target } = await connectPage();
  service.cause(BOX, 'condition', { online: 0 });
  // The device answers with code 0, but without an entry for the plug-in.
  service.faults.add({ kind: 'refusal', code: 0, endpoint: 'GET plugin/details', sn: B });
  const answer = vi.spyOn(service, 'answer');
  // A starts with false and B with true, the opposite of what they must end with, so a record that
  // was never written would show. BOX starts with true and must still have it at the end.
  const devices = [A, B, BOX].map((sn) => ({ ...target(sn), protocol: `${sn}-tls`, hasPlugIn: sn !== A }));
  // The result follows the order of `devices`, not that of the picked serial numbers, and 'GONE'
  // matches no record and so adds nothing.
  expect(await fetchCompanionPluginStatus([BOX, 'GONE', B, A], devices)).toMatchObject([
    { sn: A, hasPlugIn: true, isStart: 2, progressStatus: 2 },
    { sn: B, hasPlugIn: false },
    { sn: BOX, hasPlugIn: true },
  ]);
  // Each device is reached by its own protocol, and not by that of the current one.
  expect(answer.mock.calls.map(([{ headers }]) => headers.protocol).sort()).toEqual(
    devices.map(({ protocol }) => protocol).sort(),
  );
});

test('a channel shows its new label only when the device has taken it, and no renaming undoes another', async () => {
  const { service, toasts } = await connectPage();
  // Looks the channels up afresh on each call, so the last check compares the list with what the
  // service holds by then.
  const readChannels = () =>
    service.state.devices[B]?.interfaceList.find(({ interfaceId }) => interfaceId === 301)?.audio?.channelInfo ?? [];
  const list = createAtom('channels', readChannels().slice(0, 2) as readonly AudioChannel[]);
  const rename = (interfaceId: number, place: number, label: string) =>
    renameDanteChannel({ sn: B, interfaceId }, list, list.get()[place]?.channelId ?? -1, label);

  // Both renamings start before either has been answered. A renaming that wrote back a list it had
  // copied at its start would lose the other label.
  expect(await Promise.all([rename(301, 0, 'Lectern'), rename(301, 1, 'Band')])).toEqual([true, true]);
  // Interface 1 refuses the label. The array is filled from left to right, so the toasts are
  // counted after the refusal has arrived.
  expect([await rename(1, 0, 'Refused'), toasts.length]).toEqual([false, 1]);
  expect(list.get().map(({ channelLabel }) => channelLabel)).toEqual(['Lectern', 'Band']);
  expect(list.get()).toEqual(readChannels().slice(0, 2));
});

test('the folder browser goes down and up, and is empty after a failure', async () => {
  await connectPage();
  const names = makeFolder({ 'show.log': '' }).split('/');
  const { store, open, enter, openLevel } = createFolderBrowser();
  await open(names.slice(0, -1));
  await enter(names.at(-1) ?? '');
  expect(store.getState()).toMatchObject({ path: names, entries: [{ filePath: expect.stringContaining('show.log') }] });
  // A level is the index of the last name that stays. With four names, level 2 keeps three of
  // them, which is the parent folder.
  await openLevel(names.length - 2);
  expect(store.getState().path).toEqual(names.slice(0, -1));
  await openLevel(0);
  expect(store.getState().path).toEqual(names.slice(0, 1));
  await enter('no such folder');
  // A failed step clears the path as well as the entries, and ends the reading state.
  expect(store.getState()).toEqual({ path: [], entries: [], isReading: false });
});

test('the folder browser shows only the folder that was asked for last', async () => {
  await connectPage();
  const names = makeFolder({ 'show.log': '' }).split('/');
  const { store, open } = createFolderBrowser();
  const shown = vi.fn();
  // States in the middle of a reading are skipped, so `shown` records only the folders that were
  // really presented.
  store.subscribe(({ path, isReading }) => isReading || shown(path));
  await Promise.all([open(names.slice(0, -1)), open(names)]);
  expect(shown.mock.calls).toEqual([[names]]);
});

test('the disk dialog opens only with a disk, and the service knows while it is open', async () => {
  const { service } = await connectPage();
  const getUDiskPathName = vi.fn().mockRejectedValueOnce(new Error('not available'));
  // The answers are used up in order: first the rejection, then an empty list, then one disk for
  // every later call. Hence two openings fail and the third succeeds.
  getUDiskPathName
    .mockResolvedValueOnce({ code: 0, data: [] })
    .mockResolvedValue({ code: 0, data: [{ path: 'E:\\' }] });
  vi.stubGlobal('desktopBridge', { getUDiskPathName });
  onTestFinished(() => void vi.unstubAllGlobals());

  const { open, setDisks, close } = createDiskDialog();
  const answer = vi.spyOn(service, 'answer');
  expect([await open(), await open(), await open()]).toEqual([false, false, true]);
  await expect.poll(() => service.state.kept.diskWatch).toEqual({ enable: true });
  setDisks([]);
  // Emptying the list of an open dialog is not reported as closing: both notices so far say
  // `enable: true`, and false follows only after `close`.
  await expect.poll(() => answer.mock.calls.map(([{ body }]) => body)).toEqual(Array(2).fill({ enable: true }));
  close();
  await expect.poll(() => service.state.kept.diskWatch).toEqual({ enable: false });
});
