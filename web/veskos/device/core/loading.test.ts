/*
 * Runs the loading of whole devices on a live page against a simulated service, from the first
 * login to the sections in the store. Most tests give the service a fault, a wrapped answer or a
 * held reply, often in the prepare step so that it is in place before loading begins. They then
 * compare the store, the stage of each device or the result of a load with the state of the
 * service. Where a race matters, a test waits until the reply is held before it acts, since
 * otherwise the order of events would be left to chance.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { holdReplies } from '../../../../tests/support/holdReplies';
import { readStages, startLivePage, untilLoaded } from '../../../../tests/support/livePage';
import { send } from '../../api/client/send';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { DEFAULT_LOGIN } from '../../foundation/config/pageKeys';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { pageStorage } from '../../foundation/storage/pageStorage';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import {
  readDeviceBaseInfo,
  readDeviceDataLoadList,
  readDeviceInterfaceList,
  readDeviceLayerList,
  readDeviceXml,
} from '../../foundation/stores/readDeviceSections';
import { logInToDevice } from '../project/deviceActions';
import { findDevices } from '../project/findDevices';
import { closeProject } from '../project/projectActions';
import { getCachedDeviceToken } from './accessToken';
import { deviceManager } from './DeviceManager';
import { getDeviceClockInfo } from './deviceClock';
import { LOADED_SECTIONS } from './sectionLoaders';

const [A, B, BOX, DESK, OUTSIDE] = ['SIM30006A', 'SIM30006B', 'SIM25116A', 'SIM29711A', 'SIM25116B'] as const;

const untilStage = (sn: string, stage: string) => expect.poll(() => readStages()[sn]).toBe(stage);

test('every device of the project gets the sections that it offers, and a device outside it none', async () => {
  const { service, toasts } = await startLivePage();
  expect(readDeviceLayerList(A)).toEqual(service.state.devices[A]?.layerList);
  expect(readDeviceDataLoadList(A)).toEqual(
    expect.arrayContaining([Key.xml, Key.presetList, Key.pictureList, Key.vpu]),
  );
  // These two lack different things: the feature description of one does not offer the data, while
  // the other is of the series that has no inputs, screens and layers.
  expect(readDeviceDataLoadList(BOX)).not.toContain(Key.vpu);
  expect(readDeviceDataLoadList(DESK)).not.toContain(Key.layerList);
  expect(readDeviceDataLoadList(OUTSIDE)).toEqual([]);
  expect(getCachedDeviceToken(OUTSIDE)).toBeUndefined();
  expect(toasts).toEqual([]);
});

test('the sparsest records of a service load as whole ones', async () => {
  const { service } = await startLivePage({ prepare: ({ service }) => service.faults.add({ kind: 'sparse' }) });
  for (const sn of [A, B, BOX]) {
    const { screenList, layerList, interfaceList } = service.state.devices[sn] ?? expect.unreachable();
    const stored = [Key.screenList, Key.layerList, Key.interfaceList].map((key) =>
      deviceManager.getDeviceStoreByKey(sn, key),
    );
    // The comparison is with the service's own records, so what a sparse reply leaves out must not
    // be missed in the store.
    expect(stored).toEqual([screenList, layerList, interfaceList]);
  }
});

test('loading never holds more than three connections, however many devices there are', async () => {
  let [open, most] = [0, 0];
  await startLivePage({
    extraDevices: 4,
    prepare({ service }) {
      // Bound before the spy is set, because afterwards service.answer is the spy itself and would
      // call itself without end.
      const answer = service.answer.bind(service);
      vi.spyOn(service, 'answer').mockImplementation(async (command) => {
        most = Math.max(most, ++open);
        // The pause makes requests overlap. Without it each could be answered before the next
        // begins, and the peak would say nothing.
        await new Promise((resolve) => setTimeout(resolve, 3));
        return answer(command).finally(() => open--);
      });
    },
  });
  // Only the peak is reset. The count of open requests has to stay, since one still under way will
  // lower it when it ends.
  most = 0;
  // The scheduler sets no limit in the foreground, so all four devices load side by side and only
  // the shared slots can hold the requests down to three.
  await Promise.all([A, B, BOX, DESK].map((sn) => deviceManager.refreshDeviceBusinessData(sn, 'foreground')));
  expect(most).toBe(3);
});

test('before a screen is in use, the first device that can be read is ready while most others wait', async () => {
  // Subscribes before the page starts, because the store tells only of changes and the first ready
  // device could otherwise be missed.
  const whenFirstIsReady = new Promise<Record<string, string>>((resolve) => {
    const stop = useProjectDeviceStore.subscribe(({ readiness }) => {
      if (Object.values(readiness).some((device) => device?.stage === 'ready')) resolve(readStages());
    });
    onTestFinished(stop);
  });
  await startLivePage({
    extraDevices: 16,
    waits: false,
    // This is the first request of a load and an essential one, so A fails at once and its place
    // in the background goes to another device.
    prepare: ({ service }) =>
      service.faults.add({ kind: 'refusal', code: 77, endpoint: 'GET node/list-detail', sn: A }),
  });
  const stages = await whenFirstIsReady;
  expect(stages).toMatchObject({ [A]: 'failed', [B]: 'ready' });
  // Only two devices load in the background at a time, so most of the sixteen extra ones have not
  // had their turn when B is ready.
  expect(Object.values(stages).filter((stage) => stage === 'waiting').length).toBeGreaterThan(10);
});

test('a device that refuses what it cannot be operated without says why, and gets ready by itself', async () => {
  const { service } = await startLivePage({
    waits: false,
    prepare({ service }) {
      // Layers are essential and the clock is not. The same refusal therefore fails B as a whole,
      // while A gets ready and merely lacks its clock.
      service.faults.add({ kind: 'refusal', code: 77, endpoint: 'GET layers/list-detail', sn: B });
      service.faults.add({ kind: 'refusal', code: 77, endpoint: 'GET node/clock', sn: A });
    },
  });
  await expect.poll(readStages).toEqual({ [A]: 'ready', [B]: 'failed', [BOX]: 'ready', [DESK]: 'ready' });
  expect(useProjectDeviceStore.getState().readiness[B]).toMatchObject({ failure: { code: 77 } });
  expect(readDeviceDataLoadList(A)).not.toContain(Key.clockInfo);
  // Nothing asks for B again from here on, so it can only get ready through the retry that the
  // scheduler has planned.
  service.faults.clear();
  await untilLoaded();
});

test('a device that fails at what a show does not need is ready, and gives that as soon as it can', async () => {
  const { service } = await startLivePage({
    prepare({ service }) {
      service.faults.add({ kind: 'httpStatus', status: 404, endpoint: 'GET interface/group', sn: A });
      service.faults.add({ kind: 'httpStatus', status: 500, endpoint: 'GET node/selfcheck', sn: A });
    },
  });
  const optional = [Key.interfaceGroupList, Key.selfCheckInfo];
  expect(readDeviceDataLoadList(A)).toEqual(expect.arrayContaining([Key.pictureList, Key.vpu]));
  expect(readDeviceDataLoadList(A)).not.toEqual(expect.arrayContaining(optional));
  service.faults.clear();
  // The device was ready all along, so this waits for the later load that tries the missing
  // sections again.
  await expect.poll(() => readDeviceDataLoadList(A)).toEqual(expect.arrayContaining(optional));
});

test.each(['GET node/vpu/resource', 'POST system/auth/login'])('a busy device is asked again: %s', async (endpoint) => {
  await startLivePage({
    // The fault is spent after one answer, so a second attempt succeeds.
    prepare: ({ service }) => service.faults.add({ kind: 'refusal', code: ReplyCode.busy, endpoint, sn: A, times: 1 }),
  });
  // This section serves for both endpoints. It belongs to the third loading step, so it can only
  // arrive once everything before it has worked.
  await expect.poll(() => readDeviceDataLoadList(A)).toContain(Key.vpu);
});

test('a refused account is tried once, and the operator can then give another', async () => {
  const logins: string[] = [];
  let password = '';
  await startLivePage({
    waits: false,
    prepare({ service }) {
      // The real password is decoded and kept before the default is overwritten, because the
      // operator's login further down needs it.
      password = atob(DEFAULT_LOGIN.password);
      DEFAULT_LOGIN.password = btoa('wrong');
      const answer = service.answer.bind(service);
      vi.spyOn(service, 'answer').mockImplementation((command) => {
        if (command.name === 'POST system/auth/login') logins.push(command.headers.ip ?? '');
        return answer(command);
      });
    },
  });
  await expect.poll(() => Object.values(readStages())).toEqual(Array(4).fill('needsLogin'));
  expect(await deviceManager.requestDeviceDataLoad(A)).toBe(false);
  // Four devices, one attempt each. The load requested just before has not added a fifth.
  expect(logins).toHaveLength(4);

  // A refused login gives back a value and an accepted one gives undefined. The password has
  // characters that btoa throws on, so this also shows that such input ends in an ordinary
  // refusal.
  expect(await logInToDevice(A, 'admin', 'äh 密码')).toBeDefined();
  expect(await logInToDevice(A, 'admin', password)).toBeUndefined();
  await untilStage(A, 'ready');
  // The login counts for A alone, and B still waits for its own.
  expect(readStages()[B]).toBe('needsLogin');
});

test('a token that the device no longer accepts is replaced', async () => {
  // The device has never issued this token, so a reply with code 0 means that another one was
  // obtained on the way.
  await startLivePage({ prepare: () => pageStorage.setItem('device-token-map', JSON.stringify({ [A]: 'of old' })) });
  expect((await send('GET preset', undefined, { sn: A })).code).toBe(0);
});

test.each([
  ['offline', { online: 0 }, { online: 1 }],
  ['upgrading', { status: DeviceBusinessState.underUpgrade }, { status: DeviceBusinessState.businessFree }],
] as const)('a device that was %s is loaded anew', async (_name, gone, back) => {
  const { service } = await startLivePage();
  service.cause(B, 'condition', gone);
  // Without this wait, the later one for ready could be met by the stage from before the device
  // was gone.
  await untilStage(B, 'waiting');
  // Emptied so that the list compared at the end can only come from a new reading.
  deviceManager.updateDeviceStoreByKey(B, Key.layerList, []);
  service.cause(B, 'condition', back);
  await untilStage(B, 'ready');
  expect(readDeviceLayerList(B)).toEqual(service.state.devices[B]?.layerList);
});

test('a new version brings a new feature description', async () => {
  const { service } = await startLivePage();
  // Reads the description from the store on each call, since a reload puts another object there
  // and one kept from before would not change.
  const hasEcho = () => Boolean(readDeviceXml(A)?.echovideo()?.supports());
  expect(hasEcho()).toBe(true);
  service.cause(A, 'description', { version: 'V9.9.9', documents: { 'device/echovideo.xml': null } });
  await expect.poll(hasEcho).toBe(false);
});

test('views are told together of what is read quickly, and nothing read waits for a slow reply', async () => {
  const { service } = await startLivePage();
  const tell = vi.fn();
  onTestFinished(deviceManager.watchDevice(A, tell));
  // Without its timer, a load stores only at the end of each step, however slow the machine is.
  vi.useFakeTimers({ toFake: ['setInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  await deviceManager.refreshDeviceBusinessData(A);
  // There are 34 entries, one for each loader that is not on demand, so at most 11 calls are
  // allowed. Telling the views after every section would exceed that.
  expect(tell.mock.calls.length).toBeLessThan(LOADED_SECTIONS.length / 3);
  vi.useRealTimers();

  const gate = holdReplies(service, 'GET preset');
  const before = readDeviceLayerList(A);
  // Layers and presets belong to the same step. With the presets held, that step cannot end, so
  // the layers can return only if the timer stores them in between.
  deviceManager.updateDeviceStoreByKey(A, Key.layerList, []);
  const loaded = deviceManager.reloadSections(A, [Key.layerList, Key.presetList], 'background');
  await expect.poll(() => readDeviceLayerList(A)).toEqual(before);
  gate.open();
  expect(await loaded).toBe(true);
});

test('a change that overtakes a reply is not undone by it', async () => {
  const { service } = await startLivePage();
  const gate = holdReplies(service, 'GET layers/list-detail');
  const [first, ...others] = readDeviceLayerList(A);
  const loaded = deviceManager.reloadSections(A, [Key.layerList]);
  // The request has to be under way first. A change made before it would rightly be replaced by
  // the reply.
  await expect.poll(() => gate.held).toBe(1);
  // Changes only the store, so the held reply still contains the removed layer and would bring it
  // back.
  deviceManager.changeDeviceSection(A, Key.layerList, (list) =>
    list?.filter(({ layerId }) => layerId !== first?.layerId),
  );
  gate.open();
  expect(await loaded).toBe(true);
  expect(readDeviceLayerList(A)).toEqual(others);
});

test('a list of devices that overtakes a device leaves it the sockets that only the device tells', async () => {
  const gates: ReturnType<typeof holdReplies>[] = [];
  await startLivePage({
    waits: false,
    // The gate is kept in an array because the service exists only inside this callback. Loading
    // cannot finish while it is shut, which is why the start does not wait.
    prepare: ({ service }) => void gates.push(holdReplies(service, 'GET node/usb')),
  });
  // The record of a device has arrived by now, and its reading waits for the USB links. The list
  // found next is thus stored in the middle of it.
  await expect.poll(() => gates[0]?.held).toBeGreaterThan(0);
  await findDevices();
  gates[0]?.open();
  await untilLoaded();
  expect(readDeviceBaseInfo(A)).toMatchObject({ usb: expect.any(Array), neutral: expect.any(Object) });
});

test('who waits for a reading is not told of a failure because the whole device is read anew', async () => {
  const { service } = await startLivePage();
  const gate = holdReplies(service, 'GET layers/list-detail');
  const loaded = deviceManager.reloadSections(A, [Key.layerList]);
  await expect.poll(() => gate.held).toBe(1);
  // Not awaited, because its own request for the layers may meet the same gate, which opens only
  // afterwards.
  void deviceManager.refreshDeviceBusinessData(A);
  gate.open();
  expect(await loaded).toBe(true);
});

test('a reply that comes after the project was closed is not stored', async () => {
  const { service } = await startLivePage();
  const gate = holdReplies(service, 'GET layers/list-detail');
  const loaded = deviceManager.reloadSections(A, [Key.layerList]);
  await expect.poll(() => gate.held).toBe(1);
  closeProject();
  gate.open();
  // Closing gives the load up for good, so its waiter is told false, unlike when a load only makes
  // way for another.
  expect(await loaded).toBe(false);
  expect(readDeviceLayerList(A)).toEqual([]);
  expect(useProjectDeviceStore.getState().readiness).toEqual({});
});

test('the clock comes from the store only when that is allowed', async () => {
  const { service } = await startLivePage();
  const stored = deviceManager.getDeviceStoreByKey(A, Key.clockInfo);
  service.faults.add({ kind: 'refusal', code: 77, endpoint: 'GET node/clock', times: 1 });
  // Being the same object shows that no request was made. The refusal is therefore still unspent
  // and meets the next call, which gives undefined.
  expect(await getDeviceClockInfo(A, true)).toBe(stored);
  expect(await getDeviceClockInfo(A)).toBeUndefined();
  // The store is read after the call has ended, so this compares the returned clock with the one
  // just stored.
  expect(await getDeviceClockInfo(A)).toBe(deviceManager.getDeviceStoreByKey(A, Key.clockInfo));
  expect(deviceManager.getDeviceStoreByKey(A, Key.clockInfo)).not.toBe(stored);
});

test('a zone that was read after it was set does not give way to a slow answer from before', async () => {
  const { service } = await startLivePage();
  const gate = holdReplies(service, 'GET node/clock');
  const slow = getDeviceClockInfo(A);
  await expect.poll(() => gate.held).toBe(1);
  // Takes the holding spy off the service, so the second reading is answered at once while the
  // first reply stays held.
  vi.mocked(service.answer).mockRestore();
  // The zone changes at the service itself, so only the second reading can know it. The first one
  // ends last and must not overwrite it.
  service.happen(({ getDevice }) => Object.assign(getDevice(A).clockInfo, { zone: 'Asia/Tokyo' }));
  await getDeviceClockInfo(A);
  gate.open();
  await slow;
  expect(deviceManager.getDeviceStoreByKey(A, Key.clockInfo)?.time.zone).toBe('Asia/Tokyo');
});

test('an interface names its device, also when the device leaves that out', async () => {
  await startLivePage({
    prepare({ service }) {
      const answer = service.answer.bind(service);
      vi.spyOn(service, 'answer').mockImplementation(async (command) => {
        const answered = await answer(command);
        if (command.name !== 'GET interface/list-detail' || typeof answered === 'string') return answered;
        // A replacer that returns undefined makes JSON.stringify drop the property, at any depth.
        return JSON.parse(JSON.stringify(answered, (key, value) => (key === 'sn' ? undefined : value)));
      });
    },
  });
  // The set reduces the list to its distinct owners. A single interface without one would add
  // undefined, and an empty list would fail as well.
  expect([...new Set(readDeviceInterfaceList(A).map(({ sn }) => sn))]).toEqual([A]);
});
