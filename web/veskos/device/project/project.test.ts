/*
 * Drives the project and device actions on a live page that talks to a simulated service, then
 * compares the page's stores with the state the service holds. Faults are added before the call
 * that should meet them, and `times: 1` uses one up so that a later call gets through. Where work
 * goes on after an action has returned, as with holding and releasing a device, the tests poll
 * instead of reading once. Each test starts its own page, so none relies on what another left.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { readStages, startLivePage, untilLoaded } from '../../../../tests/support/livePage';
import { send } from '../../api/client/send';
import { failedReply } from '../../api/client/serviceReply';
import { useDeviceDataStore } from '../../api/stores/deviceData';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { noteAnswers, useProjectDeviceStore } from '../../api/stores/projectDevices';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { CLICKED_DEVICE_KEY } from '../../foundation/config/pageKeys';
import { DeviceOccupant } from '../../foundation/enums/device';
import { pageStorage } from '../../foundation/storage/pageStorage';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import {
  readDeviceBaseInfo,
  readDeviceInterfaceList,
  readDeviceLayerList,
} from '../../foundation/stores/readDeviceSections';
import { deviceManager } from '../core/DeviceManager';
import { enterDevice, leaveDevice, renameDevice } from './deviceActions';
import { findDevices } from './findDevices';
import { changeDevicesAtOnce } from './followDeviceLists';
import {
  addDevicesToProject,
  closeProject,
  createProject,
  openProject,
  removeDevicesFromProject,
  renameProject,
} from './projectActions';
import { keepLoaded } from './projectLoads';

/**
 * The first four belong to the project that is open after the start, in the order of the device
 * list. OUTSIDE is known to the service but starts outside that project.
 */
const [A, B, BOX, DESK, OUTSIDE] = ['SIM30006A', 'SIM30006B', 'SIM25116A', 'SIM29711A', 'SIM25116B'] as const;

const listed = () => useDeviceListStore.getState().deviceList.map(({ sn }) => sn);
const entered = () => useDeviceDataStore.getState().selectDeviceKey;
const connection = () => serviceConnectionAtom.get().state;

test('devices join and leave the project, and one that leaves is let go and forgotten', async () => {
  const { service } = await startLivePage();
  expect(listed()).toEqual([A, B, BOX, DESK]);
  // BOX is on display when it is removed, so the removal also has to end the display and give up
  // the hold.
  await enterDevice(BOX);
  expect(await addDevicesToProject([OUTSIDE])).toBeUndefined();
  expect(await removeDevicesFromProject([BOX])).toBeUndefined();
  await untilLoaded();
  expect(listed()).toEqual([A, B, DESK, OUTSIDE]);
  expect([entered(), readDeviceInterfaceList(BOX)]).toEqual([undefined, []]);
  await expect.poll(() => service.state.devices[BOX]?.occupant).toBe('nobody');
});

test('a change of the project keeps what another console has just changed', async () => {
  const { service } = await startLivePage();
  const project = useProjectDeviceStore.getState().project ?? expect.unreachable();
  // Without the report the page goes on with its old copy of the project. Only the read that
  // precedes each save can then bring in the other name and OUTSIDE.
  service.faults.add({ kind: 'dropReports', endpoint: 'PUT vexhub/project', times: 1 });
  await send('PUT vexhub/project', { ...project, name: 'Theirs', snList: [...project.snList, OUTSIDE] });
  await removeDevicesFromProject([DESK]);
  // The removal works on the newest list: A, B, BOX, DESK, OUTSIDE without DESK. A save of the old
  // copy would have lost both OUTSIDE and 'Theirs'.
  expect(useProjectDeviceStore.getState().project).toMatchObject({ name: 'Theirs', snList: [A, B, BOX, OUTSIDE] });
});

test('a change of the project that was not answered is looked up, as a repetition could undo a newer one', async () => {
  const { service } = await startLivePage();
  const answer = vi.spyOn(service, 'answer');
  service.faults.add({ kind: 'cutOff', endpoint: 'PUT vexhub/project', times: 1 });
  // No failure is given although the reply was lost, because the list read afterwards shows the
  // new name.
  expect(await renameProject('Tour')).toBeUndefined();
  expect(answer.mock.calls.filter(([{ name }]) => name === 'PUT vexhub/project')).toHaveLength(1);
});

test('of two changes of the project at once, neither undoes the other', async () => {
  await startLivePage();
  // The changes are queued, and each reads the record in its own turn: the removal leaves A, B,
  // BOX, the addition appends OUTSIDE, and the new name is put on that result.
  await Promise.all([removeDevicesFromProject([DESK]), addDevicesToProject([OUTSIDE]), renameProject('Tour')]);
  expect(useProjectDeviceStore.getState().project).toMatchObject({ name: 'Tour', snList: [A, B, BOX, OUTSIDE] });
});

test('a new project is opened, and a refused one changes nothing', async () => {
  const { service } = await startLivePage();
  service.faults.add({ kind: 'refusal', code: 77, endpoint: 'PUT vexhub/project', times: 1 });
  expect(await createProject('Tour', [OUTSIDE, BOX])).toMatchObject({ code: 77 });
  expect(listed()).toEqual([A, B, BOX, DESK]);
  expect(await createProject('Tour', [OUTSIDE, BOX])).toBeUndefined();
  await expect.poll(readStages).toEqual({ [OUTSIDE]: 'ready', [BOX]: 'ready' });
});

test('a new project that could not be read is opened by the next try, and not made twice', async () => {
  const { service } = await startLivePage();
  // The fault is added after the start, so it meets the read that follows the creation. By then
  // the service has already stored the project.
  service.faults.add({ kind: 'refusal', code: 77, endpoint: 'GET vexhub/project', times: 1 });
  expect(await createProject('Tour', [OUTSIDE, BOX])).toHaveProperty('code');
  // A project with the same name and the same serial numbers, in whatever order, counts as the one
  // that was meant. It is opened instead of being written a second time.
  expect(await createProject('Tour', [OUTSIDE, BOX])).toBeUndefined();
  const { project, projectList } = useProjectDeviceStore.getState();
  expect([project?.name, projectList.filter(({ name }) => name === 'Tour').length]).toEqual(['Tour', 1]);
});

test('a new project that the service takes late does not close the one that was opened meanwhile', async () => {
  const { service } = await startLivePage();
  const { project } = useProjectDeviceStore.getState();
  service.faults.add({ kind: 'delay', delayMs: 100, endpoint: 'PUT vexhub/project', times: 1 });
  const creation = createProject('Tour', [OUTSIDE]);
  closeProject();
  // The same project is opened again, so its id is what it was when the creation began. A check
  // that only compared ids would miss the change and open 'Tour' over it.
  openProject(project?.identify ?? expect.unreachable());
  await creation;
  const { project: open, projectList } = useProjectDeviceStore.getState();
  expect([open?.name, projectList.at(-1)?.name]).toEqual([project?.name, 'Tour']);
});

test('the entered device is held and the one before it released, however fast the operator is', async () => {
  const { service } = await startLivePage();
  const holders = () => [A, B].map((sn) => service.state.devices[sn]?.occupant);
  // The lock of A is answered 100 ms late, while B is already being entered. If A were not
  // released after that late lock, both devices would stay held.
  service.faults.add({ kind: 'delay', delayMs: 100, endpoint: 'POST node/lock', sn: A, times: 1 });
  await Promise.all([enterDevice(A), enterDevice(B)]);
  await expect.poll(holders).toEqual(['nobody', 'console']);
  leaveDevice();
  await expect.poll(holders).toEqual(['nobody', 'nobody']);
});

test('a device that does not take its release at once is released although the next project is open by then', async () => {
  const { service } = await startLivePage();
  await enterDevice(A);
  const next = useProjectDeviceStore.getState().projectList[1] ?? expect.unreachable();
  // The release is the next request after the entry, so this single replacement meets it. It opens
  // the next project before it refuses, and later requests reach the real service again. A can
  // only become free by a repeated release that outlives the change of project.
  vi.spyOn(service, 'answer').mockImplementationOnce(async ({ name }) => {
    expect([name, openProject(next.identify)]).toEqual(['POST node/lock', true]);
    return { reply: { code: 77, message: 'not now', data: {} } };
  });
  closeProject();
  await expect.poll(() => service.state.devices[A]?.occupant).toBe('nobody');
});

test('a device on display that falls silent is asked for nothing, and is occupied again when it answers', async () => {
  const { service } = await startLivePage();
  await enterDevice(A);
  const answer = vi.spyOn(service, 'answer');
  // Collects the bodies of the lock requests in the order sent; the empty array drops every other
  // request.
  const listLocks = () => answer.mock.calls.flatMap(([{ name, body }]) => (name === 'POST node/lock' ? [body] : []));
  // From here A counts as silent. Leaving it still sends one release, but entering it again
  // succeeds without a lock request, so the count stays at 1.
  noteAnswers(A, true);
  leaveDevice();
  await expect.poll(listLocks).toEqual([expect.objectContaining({ lock: 0 })]);
  expect(await enterDevice(A)).toBeUndefined();
  expect(listLocks()).toHaveLength(1);
  // Nothing enters the device again here. The news that A answers is enough to send the second
  // lock request.
  noteAnswers(A, false);
  await expect.poll(listLocks).toHaveLength(2);
});

test('a device that another controller holds refuses, and the console learns who holds it', async () => {
  const { service } = await startLivePage();
  service.cause(A, 'otherController', { holdsDevice: 1 });
  expect(await enterDevice(A)).toBeDefined();
  expect(deviceManager.getDeviceStoreByKey(A, Key.deviceOccupyStatus)?.status).toBe(DeviceOccupant.XServer);
  // Knowing the holder does not change the outcome: a second try is refused as well, until the
  // other controller lets go.
  expect(await enterDevice(A)).toBeDefined();
  service.cause(A, 'otherController', { holdsDevice: 0 });
  expect(await enterDevice(A)).toBeUndefined();
  expect(service.state.devices[A]?.occupant).toBe('console');
});

test('the device that was on display is entered and held again at the next start', async () => {
  const { service } = await startLivePage({ prepare: () => pageStorage.setItem(CLICKED_DEVICE_KEY, BOX) });
  expect(entered()).toBe(BOX);
  await expect.poll(() => service.state.devices[BOX]?.occupant).toBe('console');
});

test('the device on display is entered again when a service that has started anew finds it later than others', async () => {
  const { service } = await startLivePage();
  await enterDevice(A);
  // Takes A out of the page's stores as if a list had come without it, which also ends its
  // display. The read of the lists below has to bring both back, with no call to enter the device.
  changeDevicesAtOnce(() => deviceManager.removeDevice(A));
  expect(entered()).toBeUndefined();
  await findDevices();
  expect(entered()).toBe(A);
  await expect.poll(() => service.state.devices[A]?.occupant).toBe('console');
  await untilLoaded();
});

test('a name is changed only when the device has taken it', async () => {
  const { service } = await startLivePage();
  const { deviceName } = readDeviceBaseInfo(A) ?? {};
  await enterDevice(A);
  service.faults.add({ kind: 'refusal', code: 77, endpoint: 'PUT node/general', times: 1 });
  // The elements are evaluated from left to right, so the name is read after the refusal has come
  // back. It must still be the old one.
  expect([(await renameDevice(A, 'Left'))?.code, readDeviceBaseInfo(A)?.deviceName]).toEqual([77, deviceName]);
  await renameDevice(A, 'Left');
  // This model holds the data of the entered device, which is why A was entered first.
  expect(useDeviceDataStore.getState().deviceDataModel?.deviceName).toBe('Left');
});

test('a lost connection is told, and what changed meanwhile is there when it is back', async () => {
  const { simulator, service } = await startLivePage();
  const [layer] = readDeviceLayerList(A);
  simulator.sockets.disconnectAll();
  await expect.poll(connection).toBe('lost');
  // This fault has no `times`, so it stays. The new name of B can therefore reach the page only
  // through the reading after the connection is back.
  service.faults.add({ kind: 'dropReports' });
  await send('PUT node/general', { general: { name: 'Unheard' } }, { sn: B });
  // Emptied on the page only. The layer comes back only if the data of A is loaded afresh, and not
  // merely the list of devices.
  deviceManager.updateDeviceStoreByKey(A, Key.layerList, []);

  await expect.poll(connection).toBe('connected');
  await untilLoaded();
  expect([readDeviceBaseInfo(B)?.deviceName, readDeviceLayerList(A)[0]]).toEqual(['Unheard', layer]);
});

test('a service that refuses its lists is asked until it gives them', async () => {
  // The start cannot finish while the project list is refused, so the test must not wait for it.
  // The refusal lasts until the faults are cleared, and from then on the page has to ask again by
  // itself.
  const { service } = await startLivePage({
    waits: false,
    prepare: ({ service }) => service.faults.add({ kind: 'refusal', code: 77, endpoint: 'GET vexhub/project' }),
  });
  await expect.poll(connection).toBe('refused');
  expect(useDeviceListStore.getState().deviceInitFinished).toBe(false);
  service.faults.clear();
  await untilLoaded();
});

test('lists that the page fails to take in are read again, as after a refusal', async () => {
  // It unsubscribes before it throws, so only the first change of the store fails. `stop` is
  // assigned below, before any change can call this.
  const fail = vi.fn(() => {
    stop();
    throw new Error('a list of an unknown form');
  });
  const stop = useProjectDeviceStore.subscribe(fail);
  await startLivePage();
  expect([fail.mock.calls.length, connection()]).toEqual([1, 'connected']);
});

test('data of the project is loaded until it works, its failure is shown meanwhile, and closing clears it', async () => {
  await startLivePage();
  // The first load fails and all later ones succeed, so the message can only vanish through a
  // repeated load.
  const load = vi.fn().mockResolvedValueOnce(failedReply('not yet')).mockResolvedValue(undefined);
  const clear = vi.fn();
  // The registered loads outlive a page, so this one is ended with the test; otherwise later tests
  // would run it too.
  onTestFinished(keepLoaded({ load, clear }));
  const failure = () => useProjectDeviceStore.getState().projectFailure?.message;
  await expect.poll(failure).toBe('not yet');
  await expect.poll(failure).toBeUndefined();
  closeProject();
  // The second argument of the last load is its `isCurrent`. Closing begins a newer run, so a load
  // that is still under way could no longer store anything.
  expect([clear.mock.calls.length, load.mock.lastCall?.[1]()]).toEqual([1, false]);
});
