import { expect, onTestFinished, test, vi } from 'vitest';
import { getToken } from '../../../simulator/model/nodes/login';
import type { SimulatedService } from '../../../simulator/SimulatedService';
import { claimRun, simulate } from '../../../tests/support/isolatedRun';
import type { EndpointName } from '../../veskos/api/contract/index';
import {
  areLeversHeld,
  forgetHeldLevers,
  noteLostLevers,
  rememberHeldLevers,
} from '../../veskos/device/levers/heldLevers';
import { buildSliderCheckList } from '../../veskos/device/levers/sliders';
import { ConfigManage, cfg } from '../../veskos/foundation/config/runtimeConfig';
import { BarSendState, CalibrationSensitivity, CalibrationSignal } from '../../veskos/foundation/enums/deskConfig';
import { DeviceBusinessState, DeviceOnlineState } from '../../veskos/foundation/enums/device';
import { DataChangeCommandTag } from '../../veskos/foundation/enums/messages';
import { DeviceReportTag as Tag } from '../../veskos/foundation/enums/reportTags';
import type { PageReport } from '../../veskos/foundation/types/pageReport';
import { request } from '../client/request';
import { useMiniPageStore } from '../stores/miniPageStore';
import { openDeskLevers } from '../tabs/tbar/openDeskLevers';
import { loadBinding, postVideoStationBinding, postVideoStationClientBinding } from './deskBindings';
import { freeLostLever, loadTolerance } from './deskLevers';
import { readDevices, selectDesk, subscribeMiniDeviceList } from './smallDesks';

const listeners = vi.hoisted(() => new Map<number, (report: PageReport) => void>());
vi.mock('./serviceLink', () => ({
  onReport(tag: number, listener: (report: PageReport) => void) {
    listeners.set(tag, listener);
    return () => listeners.delete(tag);
  },
}));

const [MINI, FOREIGN, SWITCHER] = ['SIM29711A', 'SIM29711B', 'SIM30006A'];

/** Starts the page's lists next to a console whose tokens the devices no longer take. */
async function start() {
  const { service, httpUrl, sockets } = await simulate(await claimRun());
  const broadcast = vi
    .spyOn(sockets, 'broadcast')
    .mockImplementation(({ tag, header, body }) =>
      listeners.get(tag)?.({ protocolHeader: header, protocolData: body }),
    );
  const config = ConfigManage.getInstance();
  config.setConfig({ ...cfg, httpURL: httpUrl });
  config.setPCUUID('here');
  const askToken = vi.fn(async (sn: string, refused?: string) => (refused === undefined ? 'old' : getToken(sn)));
  vi.stubGlobal('window', { desktopBridge: { orlanminiGetLocalTokenBySn: askToken } });
  onTestFinished(() => void vi.unstubAllGlobals());
  useMiniPageStore.setState(useMiniPageStore.getInitialState(), true);
  expect(await readDevices()).toBe(true);
  const read = useMiniPageStore.getState;
  await expect.poll(() => Object.keys(read().bindings)).toHaveLength(2);
  const desk = read().selectedMiniDeviceDetail ?? expect.unreachable();
  return { service, broadcast, read, desk, askToken, readBinding: () => read().bindings[desk.sn] };
}

test('the page knows every small desk and for whom it works, and changes that only where the desk has agreed', async () => {
  const { service, read, desk, askToken, readBinding } = await start();
  expect(read().orlanminiDeviceList.map(({ sn }) => sn)).toEqual([MINI, FOREIGN]);
  expect(read().deviceBaseList.some(({ sn }) => sn === MINI)).toBe(false);
  expect(read().bindings).toMatchObject({
    [MINI]: { uuid: '', deviceSn: '' },
    [FOREIGN]: { uuid: 'another-computer' },
  });

  expect(await postVideoStationClientBinding(desk, true)).toBeUndefined();
  expect(askToken).toHaveBeenCalledWith(MINI, 'old');
  expect(await postVideoStationBinding(desk, SWITCHER)).toBeUndefined();
  expect(await postVideoStationBinding(desk, 'gone')).toMatchObject({ code: expect.any(Number) });
  expect(readBinding()).toEqual({ uuid: 'here', deviceSn: SWITCHER });
  expect(service.state.devices[MINI]?.miniBinding).toEqual({ uuid: 'here', switcherSn: SWITCHER });
  await postVideoStationClientBinding(desk, false);
  expect(readBinding()).toEqual({ uuid: '', deviceSn: SWITCHER });

  selectDesk(FOREIGN);
  await readDevices();
  expect(read().selectedMiniDeviceDetail?.sn).toBe(FOREIGN);
});

test('a binding whose answer is lost counts as made', async () => {
  const { service, desk, readBinding } = await start();
  const changes = [
    ['POST video-station/client-binding', () => postVideoStationClientBinding(desk, true), { uuid: 'here' }],
    ['POST video-station/binding', () => postVideoStationBinding(desk, SWITCHER), { deviceSn: SWITCHER }],
  ] as const;
  for (const [endpoint, change, bound] of changes) {
    service.faults.add({ kind: 'cutOff', endpoint, times: 1 });
    expect(await change()).toBeUndefined();
    await expect.poll(readBinding).toMatchObject(bound);
  }
});

test('a switcher that the service has forgotten is no longer offered, but keeps its name', async () => {
  const { service, read } = await start();
  const isOffered = () => read().deviceBaseList.some(({ sn }) => sn === SWITCHER);
  expect(isOffered()).toBe(true);
  service.happen(({ state }) => void delete state.devices[SWITCHER]);
  await readDevices();
  expect(isOffered()).toBe(false);
  expect(read().offlineDevices[SWITCHER]).toMatchObject({ deviceName: expect.stringMatching(/./) });
});

test('the page shows no other desk while the service does not list the chosen one, as after a restart', async () => {
  const { service, read } = await start();
  selectDesk(FOREIGN);
  const { [FOREIGN]: chosen } = service.state.devices;
  const readShown = () => [read().selectedMiniDeviceDetail?.sn, read().selectedMiniDeviceDetail?.online];
  service.happen(({ state }) => void delete state.devices[FOREIGN]);
  await readDevices();
  expect(readShown()).toEqual([FOREIGN, DeviceOnlineState.offline]);
  service.happen(({ state }) => void Object.assign(state.devices, { [FOREIGN]: chosen }));
  await readDevices();
  expect(readShown()).toEqual([FOREIGN, DeviceOnlineState.online]);
});

/** Has something happen while answers to this request are on their way, be they to the test or to the page. */
function whileAnswering(service: SimulatedService, name: EndpointName, happen: () => Promise<void>): void {
  const answer = service.answer.bind(service);
  let happening: Promise<void> | undefined;
  vi.spyOn(service, 'answer').mockImplementation(async (command) => {
    const old = await answer(command);
    if (command.name !== name) return old;
    happening ??= happen();
    await happening;
    return old;
  });
}

test('a list that was on its way while a device left does not bring that back', async () => {
  const { service, read } = await start();
  subscribeMiniDeviceList();
  const isOffered = () => read().deviceBaseList.some(({ sn }) => sn === SWITCHER);
  whileAnswering(service, 'GET node/list-detail', async () => {
    service.cause(SWITCHER, 'condition', { online: 0 });
    await expect.poll(isOffered).toBe(false);
  });
  expect(await readDevices()).toBe(true);
  expect(isOffered()).toBe(false);
  expect(read().offlineDevices).toHaveProperty(SWITCHER);
});

test('a list that comes after that of a later reading replaces nothing', async () => {
  const { service, read } = await start();
  const answer = service.answer.bind(service);
  const isOffered = () => read().deviceBaseList.some(({ sn }) => sn === SWITCHER);
  vi.spyOn(service, 'answer').mockImplementation(async (command) => {
    const old = await answer(command);
    if (command.name === 'GET node/list-detail' && service.state.devices[SWITCHER]) {
      // Nobody reports this, as while there is no connection.
      service.happen(({ state }) => void delete state.devices[SWITCHER]);
      expect(await readDevices()).toBe(true);
    }
    return old;
  });
  expect(await readDevices()).toBe(true);
  expect(isOffered()).toBe(false);
});

test('a sensitivity that is set while the old one is on its way stays', async () => {
  const { service, read, desk } = await start();
  subscribeMiniDeviceList();
  const readTolerance = () => read().miniTbarTolerance[MINI]?.[0]?.tolerance;
  await expect.poll(() => Object.keys(read().miniTbarTolerance)).toHaveLength(2);
  whileAnswering(service, 'GET vexhub/video-station/midi/tbar-tolerance', async () => {
    const body = { id: 0, signal: CalibrationSignal.tolerance, tolerance: CalibrationSensitivity.high };
    await request('PUT vexhub/video-station/bar-calibration', { device: desk, body });
    await expect.poll(readTolerance).toBe(CalibrationSensitivity.high);
  });
  await loadTolerance(desk);
  expect(readTolerance()).toBe(CalibrationSensitivity.high);
});

test('a small desk that was away or busy is read anew', async () => {
  const { service, readBinding } = await start();
  subscribeMiniDeviceList();
  const conditions = [{ online: 0 }, { status: 6 }] as const;
  for (const [at, condition] of conditions.entries()) {
    const uuid = `computer ${at}`;
    service.cause(MINI, 'condition', condition);
    service.happen(({ getDevice }) => Object.assign(getDevice(MINI).miniBinding ?? {}, { uuid }));
    service.cause(MINI, 'condition', { online: 1, status: 1 });
    await expect.poll(readBinding).toMatchObject({ uuid });
  }
});

test('a lever works again that was held when a window died, and no other one', async () => {
  const { service, desk } = await start();
  onTestFinished(() => forgetHeldLevers(FOREIGN));
  service.happen(({ getDevice }) => Object.assign(getDevice(MINI).desk ?? {}, { barSendState: BarSendState.not }));
  for (const sn of [MINI, FOREIGN]) rememberHeldLevers(sn);
  noteLostLevers();
  freeLostLever(desk);
  await expect.poll(() => [MINI, FOREIGN].map((sn) => areLeversHeld(sn))).toEqual([false, true]);
  expect(service.state.devices[MINI]?.desk).toMatchObject({ barSendState: BarSendState.need });
});

test.each([
  ['works again after a check though the first requests for that were lost', false],
  ['stays held by a check in another window that has begun since the first requests for its return were lost', true],
])('the lever of a desk %s', async (_, isCheckedAgain) => {
  const { service, desk } = await start();
  const [first, second] = [openDeskLevers(desk, []), openDeskLevers(desk, [])];
  const endpoint = 'PUT vexhub/video-station/midi/bar-state';
  const answer = vi.spyOn(service, 'answer');
  const readSent = () => answer.mock.calls.flatMap(([{ name, body }]) => (name === endpoint ? [body] : []));
  await first.holdLevers(true);
  service.faults.add({ kind: 'disconnect', endpoint, times: 2 });
  expect(await first.holdLevers(false)).toMatchObject({ failure: expect.any(String) });
  await expect.poll(readSent).toHaveLength(3);
  const isNotSend = isCheckedAgain ? BarSendState.not : BarSendState.need;
  if (isCheckedAgain) await second.holdLevers(true);
  // The next try would come after a second, and so does the request by which a check holds the levers again.
  await expect.poll(() => readSent().length).toBeGreaterThan(isCheckedAgain ? 5 : 3);
  expect(readSent().slice(3)).toEqual(
    readSent()
      .slice(3)
      .map(() => ({ isNotSend })),
  );
  await expect.poll(() => areLeversHeld(MINI)).toBe(isCheckedAgain);
  expect(service.state.devices[MINI]?.desk).toMatchObject({ barSendState: isNotSend });
  await second.holdLevers(false);
});

test('a check goes on when another window starts, and gives the lever back though the first request for that is lost', async () => {
  const { service, desk } = await start();
  const endpoint = 'PUT vexhub/video-station/midi/bar-state';
  const answer = vi.spyOn(service, 'answer');
  const readSent = () => answer.mock.calls.flatMap(([{ name, body }]) => (name === endpoint ? [body] : []));
  const { holdLevers } = openDeskLevers(desk, []);
  await holdLevers(true);
  // A check makes no new note while it waits for an answer that is lost.
  service.faults.add({ kind: 'drop', endpoint, times: 1 });
  await expect.poll(readSent).toHaveLength(2);
  noteLostLevers();
  freeLostLever(desk);
  await expect.poll(() => readSent().length, { timeout: 10_000 }).toBeGreaterThan(4);
  expect(readSent()).toEqual(readSent().map(() => ({ isNotSend: BarSendState.not })));

  service.faults.add({ kind: 'disconnect', endpoint, times: 1 });
  await holdLevers(false);
  await expect.poll(() => service.state.devices[MINI]?.desk?.barSendState, { timeout: 2000 }).toBe(BarSendState.need);
  await expect.poll(() => areLeversHeld(MINI)).toBe(false);
});

test('a desk that does not say whom it works for is asked again, and keeps what was known', async () => {
  const { service, desk, readBinding } = await start();
  const known = readBinding();
  const fail = () =>
    service.faults.add({ kind: 'refusal', endpoint: 'GET video-station/binding', sn: MINI, code: 1, times: 1 });
  fail();
  await loadBinding(desk);
  expect(readBinding()).toEqual(known);

  useMiniPageStore.setState({ bindings: {} });
  fail();
  await loadBinding(desk);
  expect(readBinding()).toBe('unreadable');
  await expect.poll(readBinding).toEqual(known);
});

test('a desk that another computer has taken before the answer came is not counted as bound here', async () => {
  const { service, desk, readBinding } = await start();
  subscribeMiniDeviceList();
  whileAnswering(service, 'POST video-station/client-binding', async () => {
    service.happen(({ getDevice }) => Object.assign(getDevice(MINI).miniBinding ?? {}, { uuid: 'other' }));
    listeners.get(Tag.miniBindingReportTag)?.({ protocolData: { sn: MINI, uuid: 'other' } });
  });
  await postVideoStationClientBinding(desk, true);
  expect(readBinding()).toMatchObject({ uuid: 'other' });
});

test('a binding that changes while it is being read is read again', async () => {
  const { service, desk, readBinding } = await start();
  subscribeMiniDeviceList();
  useMiniPageStore.setState({ bindings: {} });
  for (const delayMs of [100, 300]) {
    service.faults.add({ kind: 'delay', endpoint: 'GET video-station/binding', sn: MINI, delayMs, times: 1 });
  }
  const reading = loadBinding(desk);
  await new Promise((resolve) => setTimeout(resolve, 50));
  service.happen(({ getDevice }) => Object.assign(getDevice(MINI).miniBinding ?? {}, { uuid: 'other' }));
  listeners.get(Tag.miniBindingReportTag)?.({ protocolData: { sn: MINI, uuid: 'other' } });
  await reading;
  await expect.poll(readBinding).toEqual({ uuid: 'other', deviceSn: '' });
});

test('a desk that is free again while it is first read is not taken for a busy one', async () => {
  const { service, broadcast, read } = await start();
  subscribeMiniDeviceList();
  useMiniPageStore.setState(useMiniPageStore.getInitialState(), true);
  service.cause(MINI, 'condition', { status: DeviceBusinessState.underUpgrade });
  whileAnswering(service, 'GET node/list-detail', async () => {
    service.cause(MINI, 'condition', { status: DeviceBusinessState.businessFree });
    const body = expect.objectContaining({ status: DeviceBusinessState.businessFree });
    const report = expect.objectContaining({ tag: Tag.BLOCK_STATUS_TAG, body });
    await expect.poll(() => broadcast).toHaveBeenCalledWith(report);
  });
  expect(await readDevices()).toBe(true);
  expect(read().selectedMiniDeviceDetail).toMatchObject({ sn: MINI, status: DeviceBusinessState.businessFree });
});

test('the lever of a desk that starts anew during its check is followed again', async () => {
  const { service, desk } = await start();
  Object.assign(window, { addEventListener() {}, removeEventListener() {} });
  const { follow } = openDeskLevers(desk, buildSliderCheckList(false));
  onTestFinished(follow({ tbar() {}, push() {}, sensitivities() {} }));
  const readBindings = () => service.state.devices[MINI]?.desk?.midiBindings;
  await expect.poll(readBindings).toHaveLength(1);
  service.happen(({ getDevice }) => Object.assign(getDevice(MINI).desk ?? {}, { midiBindings: [] }));
  service.cause(MINI, 'deskCommand', { command: Number(DataChangeCommandTag.miniConsoleReady), index: 0 });
  await expect.poll(readBindings).toHaveLength(1);
});
