/*
 * Checks the plug-in manager together with the upgrades, the device filter and the power options.
 * Some tests run against simulated devices that answer and report by themselves; `service.faults`
 * then makes chosen requests fail. Others list devices made by hand or replace a single endpoint,
 * to hold back or reorder its answers. Results are read mainly from the two stores and from the
 * toasts. Both stores belong to their modules and outlive a test, so they are put back to their
 * initial state after each one.
 */
import 'fake-indexeddb/auto';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { startLivePage } from '../../../../tests/support/livePage';
import { A, B } from '../../../../tests/support/showBench';
import { toastStore } from '../../../kit/toast/toast';
import * as plugins from '../../api/endpoints/plugins';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { listenToServiceReports } from '../../device/reports/reportBus';
import { DeviceOnlineState, ModelId, NeutralConfigMode } from '../../foundation/enums/device';
import { PluginPowerOption, PluginRunState, PluginState, PluginUpgradeState } from '../../foundation/enums/plugins';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import type { PluginDetails } from '../../foundation/types/deviceMaintenance';
import { plugInModel } from '../stores/plugInModel';
import { listPowerOptions } from './CompanionDeviceListPanel';
import { type CompanionDevice, filterCompanionDevices, orderCompanionDevices } from './companionDevices';
import {
  findCompanionDevice,
  isUpgrading,
  listDevices,
  pluginManagerStore,
  refreshPluginStates,
  setUpgradeEntry,
  startOrExitChecked,
  startOrExitPlugin,
  writePluginState,
} from './pluginManager';
import { cancelUpgrade, importPlugIn, receivePluginReport } from './upgrades';

beforeEach(() => {
  onTestFinished(() => {
    // `true` replaces the whole state instead of merging, so that nothing a test has added stays
    // behind.
    pluginManagerStore.setState(pluginManagerStore.getInitialState(), true);
    plugInModel.setState(plugInModel.getInitialState(), true);
  });
});

const toDevice = (fields: Partial<CompanionDevice>): CompanionDevice => ({
  sn: 'S',
  deviceName: 'Device',
  ip: '10.0.0.1',
  port: 80,
  protocol: 'http',
  nodeId: 1,
  modelId: ModelId.Fyrn3,
  online: DeviceOnlineState.online,
  isVirtual: false,
  subcards: [],
  ...fields,
});

/** Starts the manager over the simulated devices of the first project, with what they report. */
async function startManager() {
  const live = await startLivePage();
  const { deviceList } = useDeviceListStore.getState();
  const devices = deviceList.map((device) => toDevice({ ...device, isVirtual: false, subcards: [] }));
  // The filter and order that `listSwitchers` applies, on devices read straight from the store
  // instead of sent between windows.
  listDevices('switcher', orderCompanionDevices(await filterCompanionDevices(devices)));
  onTestFinished(
    listenToServiceReports({
      [DeviceReportTag.companionPluginTag]: ({ protocolHeader, protocolData }) =>
        receivePluginReport(protocolHeader?.sn ?? '', protocolData as unknown as PluginDetails),
    }),
  );
  const readSns = () => pluginManagerStore.getState().lists.switcher?.map(({ sn }) => sn);
  await refreshPluginStates(readSns() ?? []);
  return { ...live, devices, readSns };
}

const data = { file: new Uint8Array(8), fileName: 'Plug-in.vplg', packPath: '', config: { md5: '', plugin: 1 } };

function offerPackage(plugInUpgrade = async () => ({ code: 0, data })): void {
  // The shell's file dialog is replaced by a function that gives the package at once. The spread
  // keeps what `window` already has, and an undefined `window` spreads to nothing.
  vi.stubGlobal('window', { ...globalThis.window, desktopBridge: { plugInUpgrade } });
  onTestFinished(() => void vi.unstubAllGlobals());
}

test('switchers stand in the order of their series, the newest model first, and others are left out', () => {
  const models = [ModelId.Fyrn1, ModelId.OrlanMini, ModelId.Fyrn3, ModelId.Selm1, ModelId.Tavik, ModelId.Fyrn2];
  const names = orderCompanionDevices(models.map((modelId) => toDevice({ modelId }))).map(({ modelId }) => modelId);
  expect(names).toEqual([ModelId.Tavik, ModelId.Selm1, ModelId.Fyrn3, ModelId.Fyrn2, ModelId.Fyrn1]);
  const renamed = toDevice({ neutral: { mode: NeutralConfigMode.custom, modelName: 'House switcher' } });
  expect(orderCompanionDevices([renamed])).toEqual([renamed]);
});

// Each row gives the devices and the options they offer together. A device without the plug-in
// adds nothing, whatever its `isStart`, and neither does one whose state is still unknown. In the
// fifth row the running device offers the exit, while the one at `end` has no plug-in and
// therefore offers no start.
test.for<[Partial<CompanionDevice>[], PluginPowerOption[]]>([
  [[], []],
  [[{ hasPlugIn: false, isStart: PluginRunState.end }], []],
  [[{ hasPlugIn: true, isStart: PluginRunState.starting }], [PluginPowerOption.exit]],
  [[{ hasPlugIn: true, isStart: PluginRunState.end }, { hasPlugIn: true }], [PluginPowerOption.start]],
  [
    [
      { hasPlugIn: true, isStart: PluginRunState.start },
      { hasPlugIn: false, isStart: PluginRunState.end },
    ],
    [PluginPowerOption.exit],
  ],
  [
    [
      { hasPlugIn: true, isStart: PluginRunState.end },
      { hasPlugIn: true, isStart: PluginRunState.start },
    ],
    [PluginPowerOption.start, PluginPowerOption.exit],
  ],
])('the devices %o offer %o', ([fields, options]) => {
  expect(listPowerOptions(fields.map(toDevice))).toEqual(options);
});

test('what is known of a small desk says nothing of the switchers, whose list is still to come', () => {
  listDevices('orlanmini', [toDevice({ sn: 'MINI', modelId: ModelId.OrlanMini })]);
  writePluginState('MINI', { hasPlugIn: true });
  expect(findCompanionDevice('MINI')?.hasPlugIn).toBe(true);
  expect(pluginManagerStore.getState().lists.switcher).toBeUndefined();
});

test('only switchers that offer the plug-in are listed, and only those that are off are started', async () => {
  const { service, devices, readSns, toasts } = await startManager();
  expect(readSns()).toEqual([A, B]);
  // B is listed but answers that it has no plug-in, so the power changes below leave it out
  // although it is checked.
  expect([A, B].map((sn) => findCompanionDevice(sn)?.hasPlugIn)).toEqual([true, false]);
  expect(await filterCompanionDevices(devices.map((device) => ({ ...device, isVirtual: true })))).toEqual([]);

  pluginManagerStore.setState({ isEditing: true, checkedSns: [A, B] });
  setUpgradeEntry(A, { result: PluginUpgradeState.upgrade, rate: 10 });
  // A is being upgraded and B has no plug-in, so no device is left and the call returns without a
  // request.
  await startOrExitChecked(PluginPowerOption.start);
  expect(findCompanionDevice(A)?.isStart).toBe(PluginRunState.end);
  setUpgradeEntry(A);
  // What is still starting can be ended, and started again.
  for (const option of [PluginPowerOption.start, PluginPowerOption.exit, PluginPowerOption.start]) {
    // A successful change ends the editing and clears the checks, so each round has to check the
    // devices again.
    pluginManagerStore.setState({ isEditing: true, checkedSns: [A, B] });
    await startOrExitChecked(option);
    const isStart = option === PluginPowerOption.start ? PluginRunState.starting : PluginRunState.end;
    expect(findCompanionDevice(A)?.isStart).toBe(isStart);
  }
  expect(pluginManagerStore.getState()).toMatchObject({ isEditing: false, checkedSns: [] });
  // The reply only leads to `starting`. That the plug-in runs is learned later, from the device
  // itself.
  await expect.poll(() => findCompanionDevice(A)?.isStart).toBe(PluginRunState.start);

  pluginManagerStore.setState({ isEditing: true, checkedSns: [A] });
  // A refusal names no device, so all that were asked count as failed. Here that is A alone, and
  // the editing stays open for another try.
  service.faults.add({ kind: 'refusal', code: 77, endpoint: 'POST vexhub/plugin/power' });
  await startOrExitChecked(PluginPowerOption.exit);
  const { ip } = findCompanionDevice(A) ?? {};
  expect(toasts.at(-1)).toBe(`Stage left(${ip})Failed to disable.`);
  expect(pluginManagerStore.getState().isEditing).toBe(true);
});

test('a plug-in that still runs after its end was asked for in vain is said not to have ended', async () => {
  const { service, toasts } = await startManager();
  await startOrExitPlugin({ sn: A, option: PluginPowerOption.start });
  await expect.poll(() => findCompanionDevice(A)?.isStart).toBe(PluginRunState.start);
  // The request is lost on its way. The device is then asked, still runs its plug-in, and is
  // therefore counted as failed.
  service.faults.add({ kind: 'disconnect', endpoint: 'POST vexhub/plugin/power', times: 1 });
  await startOrExitPlugin({ sn: A, option: PluginPowerOption.exit });
  expect([toasts.at(-1), findCompanionDevice(A)?.isStart]).toEqual(['Failed to disable.', PluginRunState.start]);
  // Here only the answer is lost.
  service.faults.add({ kind: 'cutOff', endpoint: 'POST vexhub/plugin/power', times: 1 });
  await startOrExitPlugin({ sn: A, option: PluginPowerOption.exit });
  // Still one toast: the device was asked again and no longer runs its plug-in, which counts as
  // success.
  expect([toasts.length, findCompanionDevice(A)?.isStart]).toEqual([1, PluginRunState.end]);
});

test('what a device reports stands while another one leaves the question unanswered', async () => {
  const { service } = await startManager();
  service.faults.add({ kind: 'drop', endpoint: 'GET plugin/details', sn: B });
  // Cleared so that its return shows that A's answer has been taken in while B is still silent.
  writePluginState(A, { progressStatus: undefined });
  const asked = refreshPluginStates([A, B]);
  await expect.poll(() => findCompanionDevice(A)?.progressStatus).toBe(PluginState.exit);
  // These writes play the newer reports. A's answer was applied before them, and B, which gives no
  // answer, keeps what is known.
  for (const sn of [A, B]) writePluginState(sn, { isStart: PluginRunState.start });
  await asked;
  expect([A, B].map((sn) => findCompanionDevice(sn)?.isStart)).toEqual([PluginRunState.start, PluginRunState.start]);
});

test('a device that could not start, end or upgrade its plug-in says so, whatever the reason', async () => {
  const { toasts } = await startManager();
  const report = (status: PluginState) => receivePluginReport(A, { plugins: [{ type: 1, status }] });
  const readRunState = () => findCompanionDevice(A)?.isStart;
  writePluginState(A, { isStart: PluginRunState.starting });
  // While the plug-in is starting, this status means a failed start; during an upgrade, as further
  // down, the same status means a failed upgrade.
  report(PluginState.other);
  expect([toasts.at(-1), readRunState()]).toEqual(['Stage left: Failed to enable.', PluginRunState.end]);
  // The loop runs once per character, so five equal reports come in. Only one toast results, which
  // is why the message before it is still the one about the start.
  for (const _ of 'twice') report(PluginState.closeFailed);
  expect(toasts.slice(-2)).toEqual(['Stage left: Failed to enable.', 'Stage left: Failed to disable.']);
  expect(readRunState()).toBe(PluginRunState.start);

  setUpgradeEntry(A, { result: PluginUpgradeState.upgrade, rate: 10 });
  report(PluginState.other);
  expect(isUpgrading(A)).toBe(false);
  expect(pluginManagerStore.getState().upgradeErrMessage).toEqual([{ sn: A, errCode: PluginState.other }]);
});

test('an answer that a report has overtaken does not bring the state before it back', async () => {
  listDevices('switcher', [toDevice({ hasPlugIn: true, isStart: PluginRunState.end })]);
  let status = PluginState.exit;
  vi.spyOn(plugins, 'fetchCompanionPluginStatus').mockImplementation(async (_, devices) => {
    // Built before `status` moves on, so the first answer still says `exit`.
    const answer = { hasPlugIn: true, isStart: status, progressStatus: status };
    status = PluginState.start;
    // The report arrives between the question and its answer. The manager sees that the state has
    // changed and asks again; the second time the report brings nothing new, so that answer is
    // taken.
    receivePluginReport('S', { plugins: [{ type: 1, status }] });
    return devices.map((device) => Object.assign(device, answer));
  });
  await refreshPluginStates(['S']);
  expect(findCompanionDevice('S')?.isStart).toBe(PluginRunState.start);
});

test('the operator learns that no package could be chosen', async () => {
  offerPackage(() => Promise.reject(new Error('no window')));
  await importPlugIn([A]);
  expect(toastStore.getState().newest?.text).toBe('The file dialog could not be opened.');
});

test('who calls off one import leaves the other one alone', async () => {
  await startManager();
  offerPackage();
  const signals: (AbortSignal | undefined)[] = [];
  let finish = (_reply: never) => {};
  // Both uploads wait for this one promise, so both are under way when A is called off.
  const uploaded = new Promise<never>((resolve) => {
    finish = resolve;
  });
  vi.spyOn(plugins, 'postPluginUpgrade').mockImplementation((_, controller) => {
    signals.push(controller?.signal);
    return uploaded;
  });
  const imports = [importPlugIn([A]), importPlugIn([B])];
  await expect.poll(() => signals).toHaveLength(2);
  await cancelUpgrade(A);
  expect(signals.map((signal) => signal?.aborted)).toEqual([true, false]);
  // The mock does not react to the abort, so both uploads stay open until this reply.
  finish({ code: 0 } as never);
  await Promise.all(imports);
});

test('an import that fails says nothing about a device that came back and gets the package anew', async () => {
  await startManager();
  offerPackage();
  const finish: ((reply: never) => void)[] = [];
  vi.spyOn(plugins, 'postPluginUpgrade').mockImplementation(() => new Promise((resolve) => finish.push(resolve)));
  const { switcher = [] } = pluginManagerStore.getState().lists;
  const first = importPlugIn([A, B]);
  await expect.poll(() => finish).toHaveLength(1);
  // B leaves the list during its upgrade, which removes its entry. The next line brings it back,
  // and the second import gives it a new entry that the first one must not touch.
  listDevices('switcher', [toDevice({ sn: A })]);
  listDevices('switcher', switcher);
  const second = importPlugIn([B]);
  await expect.poll(() => finish).toHaveLength(2);
  finish[0]?.({ code: 1, message: 'no' } as never);
  await first;
  expect([A, B].map(isUpgrading)).toEqual([false, true]);
  expect(plugInModel.getState().plugInUpgradeSn).toEqual([B]);
  finish[1]?.({ code: 0 } as never);
  await second;
});

test('each device has its own progress, and one that fails or leaves ends it with a reason', async () => {
  const { service, toasts } = await startManager();
  offerPackage();
  service.cause(A, 'pluginFault', { fault: PluginState.insufficientSpace });
  await importPlugIn([A, B]);
  expect([A, B].map(isUpgrading)).toEqual([true, true]);
  await expect.poll(() => isUpgrading(A)).toBe(false);
  expect(pluginManagerStore.getState().upgradeErrMessage).toEqual([{ sn: A, errCode: 9 }]);
  expect(isUpgrading(B)).toBe(true);

  // The import has returned, so the package has already been handed over: B's upgrade can no
  // longer be called off and goes on.
  await cancelUpgrade(B);
  expect(toasts.at(-1)).toMatch(/can no longer be cancelled/);
  expect(isUpgrading(B)).toBe(true);
  // The new list lacks B, which is still being upgraded, so `listDevices` removes its entry and
  // takes the name for the toast from the old list.
  listDevices('switcher', pluginManagerStore.getState().lists.switcher?.filter(({ sn }) => sn === A) ?? []);
  expect(toasts.at(-1)).toBe('Stage right: The device has gone offline during the Companion update.');
  expect(isUpgrading(B)).toBe(false);
});
