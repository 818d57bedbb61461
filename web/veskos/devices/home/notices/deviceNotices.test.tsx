import '../../../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { toastStore } from '../../../../kit/toast/toast';
import { fetchCustomKeyLocalIp } from '../../../api/endpoints/stationRequests';
import { DeviceLogExportProgress } from '../../../api/stores/taskProgress';
import { CustomConfigStore } from '../../../desk/stores/customConfigStore';
import { enterDevice } from '../../../device/project/deviceActions';
import { showDeviceBusyTips } from '../../../device/reports/deviceNotices';
import { ConfigShareState } from '../../../foundation/enums/deskConfig';
import { DeviceReportTag as Tag } from '../../../foundation/enums/reportTags';
import { useAlertStore } from '../../../foundation/stores/alerts';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import {
  currentDeviceManager,
  readDeviceSubcardList,
  readDeviceXml,
} from '../../../foundation/stores/readDeviceSections';
import { DeviceNotices } from './DeviceNotices';
import { listDiagnosticsRows } from './diagnosticsRows';

const [A, B] = ['SIM30006A', 'SIM30006B'];

afterEach(cleanup);

async function start() {
  const live = await startLiveConsole();
  render(<DeviceNotices />);
  const shown = () => useAlertStore.getState().alertList.filter(({ isShow }) => isShow);
  return { ...live, shown, ids: () => expect.poll(() => shown().map(({ id }) => id)) };
}

test('dust and failed self-tests are told of the entered device, until the operator has dealt with them', async () => {
  const { service, ids, shown, device, toasts } = await start();
  for (const sn of [A, B]) service.cause(sn, 'dust', { isThere: true });
  await enterDevice(A);
  await ids().toEqual([`${A}-deviceClearGrayAlert`]);
  expect(shown()[0]?.data.message).toContain('Device Stage left has been in continuous operation');

  await enterDevice(B);
  await ids().toEqual([`${B}-deviceClearGrayAlert`]);
  const confirm = () => shown()[0]?.data.action?.run() as unknown;
  service.faults.add({ kind: 'refusal', endpoint: 'POST vexhub/cabinet/clear-gray', code: 77, times: 1 });
  await confirm();
  expect(shown()).toHaveLength(1);
  expect(toasts).toEqual([expect.stringMatching('^Stage right: Request refused')]);
  await confirm();
  await ids().toEqual([]);
  expect([device(A), device(B)].map((one) => one.isNeedClearGray)).toEqual([true, false]);

  const faults = [{ slotId: 1, type: 2 }];
  service.cause(A, 'selfTest', { faults });
  service.cause(B, 'selfTest', { faults });
  await ids().toEqual([`${B}-DevicePowerOnSelfCheckAlert`]);
  expect(shown()[0]?.showPage).toEqual(['/device']);
  const check = currentDeviceManager()?.getDeviceStoreByKey(B, DeviceStoreKey.selfCheckInfo);
  const rows = listDiagnosticsRows(check, readDeviceSubcardList(B), readDeviceXml(B), 'en-US');
  expect(rows).toMatchObject([{ name: expect.stringMatching(/^IN 2 · .*: Clock$/), value: '', state: 1 }]);

  shown()[0]?.data.onClose?.();
  await ids().toEqual([]);
  service.cause(B, 'selfTest', { faults });
  await ids().toEqual([`${B}-DevicePowerOnSelfCheckAlert`]);
  // While the device is read anew, its result is missing. The warning comes back with it.
  const keep = (result: typeof check) =>
    currentDeviceManager()?.updateDeviceStoreByKey(B, DeviceStoreKey.selfCheckInfo, result);
  const found = currentDeviceManager()?.getDeviceStoreByKey(B, DeviceStoreKey.selfCheckInfo);
  keep(undefined);
  await ids().toEqual([]);
  keep(found);
  await ids().toEqual([`${B}-DevicePowerOnSelfCheckAlert`]);
  service.cause(B, 'selfTest', { faults: [] });
  await ids().toEqual([]);
  service.cause(A, 'dust', { isThere: false });
  await enterDevice(A);
  await ids().toEqual([`${A}-DevicePowerOnSelfCheckAlert`]);
});

test('a sent configuration and the end of a change of the layer specification are announced', async () => {
  const { service, toasts, readSent, send } = await start();
  const share = (targetIP: string, statue: number) => {
    const fileInfos = [{ configName: 'Left' }, { configName: 'Right' }];
    const body = { targetIP, sourceIP: '10.0.0.7', statue, fileInfos };
    service.cause(A, 'report', { tag: Tag.sharedConfigTag, body });
  };
  const { data } = (await fetchCustomKeyLocalIp()) as { data: { ips: string[] } };
  const own = data.ips[0] ?? '';
  share('203.0.113.9', ConfigShareState.success);
  share(own, ConfigShareState.success + 1);
  await expect.poll(() => readSent('GET vexhub/video-station/key/custom/localIP').length).toBeGreaterThan(1);
  expect(CustomConfigStore.getState().isReciveConfigShare).toBe(false);
  share(own, ConfigShareState.success);
  const text = 'Received file: Left,Right; Source: 10.0.0.7; File type: Event controller configuration file';
  await expect.poll(() => toasts).toEqual([text]);
  expect(CustomConfigStore.getState().isReciveConfigShare).toBe(true);
  // This computer gets another address.
  CustomConfigStore.getState().setIsReciveConfigShare(false);
  service.happen(({ state }) => {
    for (const info of state.consoleSystem.ethernet.infos) info.ip = '10.0.0.8';
  });
  share('10.0.0.8', ConfigShareState.success);
  await expect.poll(() => CustomConfigStore.getState().isReciveConfigShare).toBe(true);

  service.cause(A, 'layerModeFault', {});
  send(A, 'PUT node/layer-mode', { layerMode: 1 });
  await expect.poll(() => toasts).toContain('Stage left: Failed to change layer specification.');
});

test('a log export that was refused says why, and the next one does not', async () => {
  const { toasts } = await start();
  const exporting = DeviceLogExportProgress.getInstance();
  exporting.refuse(exporting.begin([A, B]), 'The disk is full.');
  await expect.poll(() => toasts).toEqual(['Failed to export logs. The disk is full.']);
  exporting.begin([A]);
  exporting.abandon(A);
  await expect.poll(() => toasts.slice(1)).toEqual(['Failed to export logs.']);
});

test('busy devices are named in one line', () => {
  showDeviceBusyTips([]);
  expect(toastStore.getState().newest?.text).not.toContain('busy');
  const devices = ['Left', 'Right'].map((name) => ({ name, ip: '10.0.0.1' }));
  showDeviceBusyTips(devices);
  const text = 'The device Left(10.0.0.1),Right(10.0.0.1) is busy. Please try again later.';
  expect(toastStore.getState().newest).toEqual({ kind: 'warning', text });
});
