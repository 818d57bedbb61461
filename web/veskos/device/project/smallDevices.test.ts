/*
 * Follows the bindings of small consoles from the simulated service into the store, at the start,
 * after refusals, on reports and on a new id of this computer. The reports are started before the
 * page, so that nothing is missed, and ended with the test. Emptying the stored bindings in
 * between makes sure that what appears later was read anew.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startLivePage } from '../../../../tests/support/livePage';
import { A } from '../../../../tests/support/showBench';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { OrlanMiniControlModel } from '../../api/stores/miniControlStore';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { logger } from '../../foundation/logging/logger';
import { startDeviceReports } from '../reports/startDeviceReports';
import { refreshSmallDevicePcBindings } from './smallDevices';

// The mocked logger records its calls, which lets a test wait for the moment when a reading has
// failed.
vi.mock('../../foundation/logging/logger');

const MINI = 'SIM29711A';
const READ_CLIENT = 'GET video-station/client-binding';

const readRecord = () => useDeviceListStore.getState().allDeviceList.find(({ sn }) => sn === MINI);
const readBindings = () => OrlanMiniControlModel.getState().miniBindingConfigMap[MINI];
/**
 * The id is empty, and so is that of a computer that has none. The two must not count as a match,
 * so the status is false.
 */
const nobody = { sn: MINI, uuid: '', bindingStatus: false };

/**
 * The configuration is one shared instance, so the id is taken back when the test ends.
 */
function beComputer(uuid: string): void {
  ConfigManage.getInstance().setPCUUID(uuid);
  onTestFinished(() => ConfigManage.getInstance().setPCUUID(''));
}

test('both bindings are read at the start, again after a refusal, and when the console comes back or is free again', async () => {
  beComputer('here');
  onTestFinished(startDeviceReports());
  const { service } = await startLivePage({
    prepare({ service }) {
      service.cause(MINI, 'bindSwitcher', { deviceSn: A });
      // The computer's binding is read first, and its refusal ends that pass for the console. Both
      // bindings therefore come from the repeated reading.
      service.faults.add({ kind: 'refusal', code: 1, endpoint: READ_CLIENT, sn: MINI, times: 1 });
    },
  });
  await expect
    .poll(readBindings)
    .toEqual({ pcBinding: nobody, switcherBinding: { videoStationSn: MINI, deviceSn: A } });

  for (const condition of [{ online: 0 }, { status: DeviceBusinessState.underUpgrade }] as const) {
    service.cause(MINI, 'condition', condition);
    // The page must have seen the device offline or busy before the next change. Otherwise there
    // would be no transition that makes it read again.
    await expect.poll(readRecord).toMatchObject(condition);
    OrlanMiniControlModel.setState({ miniBindingConfigMap: {} });
    service.cause(MINI, 'condition', { online: 1, status: DeviceBusinessState.businessFree });
    await expect.poll(() => readBindings()?.pcBinding).toEqual(nobody);
  }
});

test('a report that leaves out the empty partner has the console read anew', async () => {
  beComputer('here');
  onTestFinished(startDeviceReports());
  const { service } = await startLivePage({
    prepare: (simulator) => simulator.service.cause(MINI, 'bindSwitcher', { deviceSn: A }),
  });
  await expect.poll(() => readBindings()?.switcherBinding?.deviceSn).toBe(A);
  const bound = { sn: MINI, uuid: 'here' };
  service.cause(MINI, 'report', { tag: DeviceReportTag.miniBindingReportTag, body: bound });
  await expect.poll(() => readBindings()?.pcBinding?.bindingStatus).toBe(true);
  // This report names no computer. The earlier one only told the page of a binding and did not
  // make it in the service, so the new reading finds nobody.
  service.cause(MINI, 'report', { tag: DeviceReportTag.miniBindingReportTag, body: { sn: MINI } });
  await expect.poll(() => readBindings()?.pcBinding).toEqual(nobody);
});

test('two that cannot be read, one after the other, are both read again', async () => {
  onTestFinished(startDeviceReports());
  const { service } = await startLivePage();
  const minis = [MINI, 'SIM29711B'];
  const readKnown = () => Object.keys(OrlanMiniControlModel.getState().miniBindingConfigMap).sort();
  await expect.poll(readKnown).toEqual(minis);
  const countOffline = () =>
    useDeviceListStore.getState().allDeviceList.filter(({ sn, online }) => minis.includes(sn) && !online).length;
  for (const sn of minis) service.cause(sn, 'condition', { online: 0 });
  await expect.poll(countOffline).toBe(minis.length);
  OrlanMiniControlModel.setState({ miniBindingConfigMap: {} });
  for (const sn of minis) {
    service.faults.add({ kind: 'refusal', code: 1, endpoint: READ_CLIENT, sn, times: 1 });
    service.cause(sn, 'condition', { online: 1 });
    // The second console fails only after the failure of the first was logged, so they fail in
    // separate passes. A retry that remembered just the latest failure would leave the first
    // unread.
    await expect.poll(() => logger.error).toHaveBeenCalledWith(expect.anything(), { sn }, expect.anything());
  }
  await expect.poll(readKnown).toEqual(minis);
});

test('a new id of this computer counts at once, and an empty one is nobody', async () => {
  onTestFinished(startDeviceReports());
  const { service } = await startLivePage();
  const answer = vi.spyOn(service, 'answer');
  await expect.poll(() => readBindings()?.pcBinding).toEqual(nobody);
  const device = service.state.devices[MINI] ?? expect.fail();
  const { ip, port } = device.baseInfo;
  const body = { sn: MINI, uuid: 'here' };
  const headers = { ip, port: String(port) };
  // Binds the console directly in the service, with the address in the headers selecting the
  // device. This computer has no id yet, so 'here' is stored with a false status.
  await service.answer({ name: 'POST video-station/client-binding', query: new URLSearchParams(), headers, body });
  await expect.poll(() => readBindings()?.pcBinding).toEqual({ ...body, bindingStatus: false });

  beComputer('here');
  answer.mockClear();
  // The second call joins the reading that the first has under way, so one request serves both.
  // The binding is stored before either call ends, so the status needs no polling.
  await Promise.all([refreshSmallDevicePcBindings(), refreshSmallDevicePcBindings()]);
  expect(readBindings()?.pcBinding?.bindingStatus).toBe(true);
  const reads = answer.mock.calls.filter(([{ name, headers: sent }]) => name === READ_CLIENT && sent.ip === ip);
  expect(reads).toHaveLength(1);
});
