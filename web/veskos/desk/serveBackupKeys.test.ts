import { expect, test, vi } from 'vitest';
import { startLiveDesk } from '../../../tests/support/liveDesk';
import { A } from '../../../tests/support/showBench';
import { deviceManager } from '../device/core/DeviceManager';
import { changeSourceBackup } from '../device/settings/changeSourceBackup';
import { OnOff } from '../foundation/enums/screen';
import { LayerSourceType, LINKED_SOURCE_TYPE, SourceLinkMode } from '../foundation/enums/source';
import { DeviceStoreKey } from '../foundation/stores/deviceStoreKey';
import type { InterfaceRecord } from '../foundation/types/interface';
import type { SourceBackupRecord } from '../foundation/types/sourceBackup';
import { WorkerMessageType } from '../worker/protocol';

vi.mock('../foundation/logging/logger');

const { input, crop } = LayerSourceType;
const endpoint = 'PUT system/ctrl/source-backup';

const pairOf = (id: number, backupSourceId: number, type: typeof input | typeof crop = input): SourceBackupRecord => ({
  id,
  switchMode: 0,
  primaryFirst: OnOff.on,
  usingSourceId: id,
  usingSourceType: type,
  primarySourceId: id,
  primarySourceType: type,
  backupSourceId,
  backupSourceType: type,
});
const [CAMERA_1, CAMERA_3] = [1, 4];
const PAIRS = [pairOf(CAMERA_1, 2), pairOf(CAMERA_3, 7)];

async function start() {
  const page = await startLiveDesk();
  return {
    ...page,
    press: (id: number, type: number = input, parentId?: number) =>
      page.postToPage({ type: WorkerMessageType.BackupKey, payload: { id, type, deviceSN: A, parentId } }),
  };
}

async function startPairs() {
  const page = await start();
  const read = () => page.service.state.devices[A]?.sourceBackup ?? expect.unreachable();
  await changeSourceBackup(A, (old) => ({ ...old, enable: OnOff.on, backup: PAIRS }));
  return { ...page, read, readOnAir: () => read().backup.map(({ usingSourceId }) => usingSourceId) };
}

/** Puts another source into the first pair, as its panel does. */
const replaceFirst = (backupSourceId: number) =>
  changeSourceBackup(A, (old) => ({
    ...old,
    backup: old.backup.map((row) => (row.id === CAMERA_1 ? { ...row, backupSourceId } : row)),
  }));

test('a backup key leaves what the page has just changed, and the page leaves what the key has switched', async () => {
  const { service, desk, read, readOnAir } = await startPairs();
  desk.connect();
  await expect.poll(() => desk.read().keys.sources.map(({ label }) => label)).toContain('Camera 3');
  const press = () => {
    desk.press('functions', 'BACKUP');
    desk.press('sources', 'Camera 3');
  };
  service.faults.add({ kind: 'delay', endpoint, delayMs: 300, times: 1 });
  const changed = replaceFirst(5);
  press();
  await changed;
  await expect.poll(readOnAir).toEqual([CAMERA_1, 7]);
  expect(read().backup[0]).toMatchObject({ backupSourceId: 5 });

  // Nor does either count on a report that comes late.
  service.faults.takeReportDelaysMs = () => [500];
  press();
  await expect.poll(readOnAir).toEqual([CAMERA_1, CAMERA_3]);
  await replaceFirst(6);
  press();
  await expect.poll(readOnAir).toEqual([CAMERA_1, 7]);
  expect(read().backup[0]).toMatchObject({ backupSourceId: 6 });
});

test("another console's late report does not have the next key take back what was switched since", async () => {
  const { service, other, press, read, readOnAir } = await startPairs();
  service.faults.takeReportDelaysMs = () => [500];
  other(endpoint, { sn: A, body: { sourceBackup: { ...read(), primaryFirst: OnOff.on } } });
  service.faults.takeReportDelaysMs = () => [0];
  press(CAMERA_1);
  await expect.poll(readOnAir).toEqual([2, CAMERA_3]);
  await new Promise((resolve) => setTimeout(resolve, 1000));
  press(CAMERA_3);
  await expect.poll(readOnAir).toEqual([2, 7]);
});

test('a key does not bring a source back that another console has replaced in the last moment', async () => {
  const { other, press, read, readOnAir } = await startPairs();
  const findShown = () => deviceManager.getDeviceStoreByKey(A, DeviceStoreKey.sourceBackup)?.sourceBackup.backup[0];
  await expect.poll(findShown).toMatchObject({ usingSourceId: CAMERA_1 });
  const backup = read().backup.map((row) =>
    row.id === CAMERA_1 ? { ...row, primaryFirst: OnOff.off, usingSourceId: 2 } : row,
  );
  other(endpoint, { sn: A, body: { sourceBackup: { ...read(), backup } } });
  await expect.poll(findShown, { interval: 1 }).toMatchObject({ usingSourceId: 2 });
  press(CAMERA_1);
  press(CAMERA_3);
  await expect.poll(readOnAir).toEqual([2, 7]);
  press(CAMERA_1);
  await expect.poll(readOnAir).toEqual([CAMERA_1, 7]);
});

test('quick keys each build on the one before', async () => {
  const { service, press, readOnAir, readSent } = await startPairs();
  service.faults.add({ kind: 'delay', endpoint, delayMs: 100, times: 1 });
  const before = readSent(endpoint).length;
  for (const id of [CAMERA_1, CAMERA_1, CAMERA_1, CAMERA_3]) press(id);
  await expect.poll(readOnAir).toEqual([2, 7]);
  expect(readSent(endpoint).length - before).toBeLessThanOrEqual(2);
});

test.for([
  ['fails', { kind: 'refusal', code: 8257 }, [CAMERA_1, CAMERA_3], 2],
  ['is carried out', { kind: 'delay', delayMs: 0 }, [2, CAMERA_3], 1],
] as const)('a key that has waited for seconds behind a request that %s switches nothing later', async (one) => {
  const [, fault, onAir, count] = one;
  const { service, press, readOnAir, toasts, readSent } = await startPairs();
  service.faults.add({ ...fault, endpoint, times: 1 });
  const before = readSent(endpoint).length;
  const now = performance.now();
  const clock = vi.spyOn(performance, 'now').mockReturnValue(now);
  press(CAMERA_1);
  press(CAMERA_3);
  await new Promise((resolve) => setImmediate(resolve));
  clock.mockReturnValue(now + 3000);
  await expect.poll(() => toasts).toHaveLength(count);
  clock.mockRestore();
  expect([readOnAir(), readSent(endpoint).length - before]).toEqual([onAir, 1]);
});

test('a key switches its pair with the crops below it, and tells linked inputs and crops of one number apart', async () => {
  const { press, readSent, service } = await start();
  async function hold(backup: SourceBackupRecord[], enable: OnOff = OnOff.on): Promise<void> {
    service.happen(({ getDevice }) => void Object.assign(getDevice(A), { sourceBackup: { enable, backup } }));
    await deviceManager.reloadSections(A, [DeviceStoreKey.sourceBackup]);
  }
  const listAsked = () => readSent(endpoint) as { sourceBackup: { backup: SourceBackupRecord[] } }[];
  const listOnAir = () => listAsked().map(({ sourceBackup }) => sourceBackup.backup.map((row) => row.usingSourceId));
  // Only the requests matter.
  service.faults.add({ kind: 'refusal', code: 8257, endpoint });

  const cropRow = { ...pairOf(4, 102, crop), id: 9, parentId: 1 };
  await hold([pairOf(1, 2), cropRow, pairOf(4, 7)]);
  press(1);
  await expect.poll(listOnAir).toEqual([[2, 102, 4]]);
  const [{ sourceBackup } = expect.unreachable()] = listAsked();
  expect(sourceBackup.backup).toMatchObject([{ deviceSN: A, primaryFirst: 0 }, { primaryFirst: 0 }, pairOf(4, 7)]);
  press(4, LINKED_SOURCE_TYPE);
  await expect.poll(listOnAir).toHaveLength(2);
  press(4, LINKED_SOURCE_TYPE, 1);
  await expect.poll(listOnAir).toEqual([
    [2, 102, 4],
    [1, 4, 7],
    [1, 102, 4],
  ]);

  // A desk may leave out from which input a crop is cut.
  const linkInfo = { isLink: SourceLinkMode.link };
  const linked = { interfaceId: 90, linkInfo, crops: [{ cropId: 4, name: 'Half' }] };
  service.happen(({ getDevice }) => {
    const { interfaceList } = getDevice(A);
    interfaceList.push({ ...interfaceList[0], ...linked } as InterfaceRecord);
  });
  await deviceManager.reloadSections(A, [DeviceStoreKey.interfaceList]);
  press(4, LINKED_SOURCE_TYPE);
  await expect.poll(listOnAir).toHaveLength(4);
  expect(listOnAir().at(-1)).toEqual([1, 102, 4]);

  press(2);
  await hold([pairOf(1, 2)], OnOff.off);
  press(1);
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(listAsked()).toHaveLength(4);
});
