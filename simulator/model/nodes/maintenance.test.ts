import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { makeFolder } from '../../../tests/support/isolatedRun';
import { startModel } from '../../../tests/support/modelBench';
import { PowerMode } from '../../../web/veskos/foundation/enums/device';
import { DeviceReportTag as Tag } from '../../../web/veskos/foundation/enums/reportTags';
import { StateFile } from '../../stateFile';
import type { Form, Report } from '../command';
import { ERASE_MS } from './factoryReset';
import { LOG_EXPORT_MS } from './logExport';
import { RESTART_MS, SWITCHED_OFF_MS } from './power';
import { SELF_CHECK_MS } from './selfCheck';
import { UPGRADE_MS } from './upgrade';
import { writeUpgradePackage } from './upgradePackage';

const [A, B, BOX, DESK] = ['SIM30006A', 'SIM30006B', 'SIM25116A', 'SIM29711A'];
const FREE = { online: 1, status: 1 };

const bodiesOf = (reports: Report[], wanted: Tag) =>
  reports.filter(({ tag }) => tag === wanted).map(({ body }) => body);

const upload = (targets: object[], bytes: Uint8Array = new Uint8Array(1)): Form => ({
  fields: { deviceConfigList: JSON.stringify(targets) },
  files: [{ field: 'file', name: 'package.img', size: bytes.length, md5: '', bytes }],
});

const firmware = (version = 'V1.6.0', modelId = 30006) => writeUpgradePackage({ version, modelId });
const LAST_UPGRADE_STEPS_MS = RESTART_MS + SELF_CHECK_MS;

test.for([
  [PowerMode.restart, RESTART_MS],
  [PowerMode.hardShutdown, SWITCHED_OFF_MS],
] as const)('after power command %i a device is away and comes back free', ([command, awayMs]) => {
  const { send, advance, device, cause } = startModel();
  cause(A, 'condition', { isStrict: true });
  send('PUT node/standby-mode', { sn: A, body: { enable: 1 } });
  expect(send('PUT node/beacon', { sn: A, body: { enable: 1 } }).code).toBe(8257);

  const { reports } = send('PUT node/power', { sn: A, body: { command } });
  expect(bodiesOf(reports, Tag.deviceBaseInfoTag)).toMatchObject([{ online: 0 }]);
  expect(send('GET node/summary', { sn: A }).message).toBe('device offline');
  expect(bodiesOf(advance(awayMs), Tag.deviceBaseInfoTag)).toMatchObject([FREE]);
  expect(device(B).baseInfo).toMatchObject(FREE);
});

test('the device list tells of a device that is closed, and of one that drops out', () => {
  const { send, cause } = startModel();
  const listAway = (reports: Report[]) =>
    (bodiesOf(reports, Tag.smallDeviceListTag)[0] as { SN: string; online: boolean }[]).flatMap(({ SN, online }) =>
      online ? [] : SN,
    );
  expect(listAway(send('POST virtual/close', { sn: A, body: {} }).reports)).toEqual([A]);
  expect(listAway(cause(B, 'condition', { online: 0 }))).toEqual([A, B]);
});

test('a device that was restarting when the simulator stopped is there in the next run', async () => {
  const { send, service } = startModel();
  const seed = service.state;
  send('PUT node/power', { sn: A, body: { command: PowerMode.restart } });
  const file = new StateFile(makeFolder(), expect.unreachable);
  file.save(service.state);
  await file.flush();
  expect(file.load(seed).devices[A]?.baseInfo).toMatchObject(FREE);
});

test.for([
  ['PUT node/mode', { mode: { workMode: 6 } }, 5, { mode: { workMode: 6 } }, Tag.screenListTag],
  ['PUT node/layer-mode', { layerMode: 1 }, 34, { layerMode: 1 }, Tag.layerListTag],
  ['POST node/sender/capacity', { capacity: 2 }, 46, { senderCapacityInfo: { capacity: 2 } }, Tag.deviceBaseInfoTag],
  ['POST node/selfcheck', {}, 10, {}, Tag.selfCheckTag],
] as const)('%s holds the device and ends free', ([name, body, status, outcome, lastTag]) => {
  const { send, advance, device } = startModel();
  const { reports } = send(name, { sn: BOX, body });
  expect(send('PUT node/power', { sn: BOX, body: { command: PowerMode.restart } }).code).toBe(8257);
  reports.push(...advance(5000));
  expect(bodiesOf(reports, Tag.BLOCK_STATUS_TAG)).toMatchObject([{ status }, { status: 1 }]);
  expect(reports.at(-1)?.tag).toBe(lastTag);
  expect(device(BOX).baseInfo).toMatchObject(outcome);
});

test('an upgrade tells its progress and brings the version of its package', () => {
  const { send, advance } = startModel();
  const readProgress = () => send('GET node/upgrade/progress', { sn: A }).data.list[0];
  send('POST vexhub/device/upgrade', { form: upload([{ sn: A }], firmware()) });
  advance(UPGRADE_MS / 2);
  expect(readProgress()).toEqual({ result: 1, rate: 50 });

  // One busy device keeps the other from starting too.
  expect(send('POST vexhub/device/upgrade', { form: upload([{ sn: B }, { sn: A }], firmware()) }).code).toBe(8257);
  expect(send('GET node/summary', { sn: B }).data.status).toBe(1);

  const { reports } = send('GET node/status', { sn: B });
  reports.push(...advance(UPGRADE_MS / 2 + LAST_UPGRADE_STEPS_MS));
  // The device restarts with its new version, and checks itself before it is free.
  expect(bodiesOf(reports, Tag.BLOCK_STATUS_TAG)).toMatchObject([{ status: 0 }, { status: 10 }, { status: 1 }]);
  expect(readProgress()).toEqual({ result: 2, rate: 100 });
  expect(send('GET node/summary', { sn: A }).data).toMatchObject({ version: 'V1.6.0', status: 1 });
});

test('an upgrade fails when its device goes away, and one of cards leaves the rest', () => {
  const { send, advance, cause, device } = startModel();
  send('POST vexhub/device/upgrade-subcard/stream', {
    form: upload([{ sn: A, slotIds: [0] }, { sn: B }], firmware('V1.5.1')),
  });
  cause(B, 'condition', { online: 0 });
  advance(UPGRADE_MS);
  expect(device(B)).toMatchObject({ baseInfo: { status: 1 }, upgradeProgress: { 0: { result: 3 } } });
  const { parts } = send('GET node/firmware/version', { sn: A }).data.nodeVersion;
  expect(parts.slice(0, 2).map(({ version }) => version)).toEqual(['V1.5.1', 'V1.5.0']);
  expect(send('GET node/subcard/version-match', { sn: A, query: { slotId: 0 } }).data).toEqual({ match: 0 });
});

test('a package that is damaged, or for another model, touches no device', () => {
  const { send, service } = startModel();
  const folder = makeFolder({ 'good.img': firmware(), 'sender.img': firmware('V9', 25116) });
  const before = service.state;
  const upgrade = (form: Form) => send('POST vexhub/device/upgrade', { form }).message;
  const onDisk = (name: string, sn = A) =>
    upgrade({
      fields: { deviceConfigList: JSON.stringify([{ sn }, { sn: B }]), packPath: join(folder, name) },
      files: [],
    });
  const good = firmware();
  const damaged = [good.subarray(1), good.subarray(0, -1), Buffer.concat([good.subarray(0, -1), Buffer.from('?')])];
  expect(damaged.map((bytes) => upgrade(upload([{ sn: A }], bytes)))).toEqual(Array(3).fill('the package is damaged'));
  expect(onDisk('sender.img')).toBe('the package is for model 25116, not for SIM30006A');
  expect(onDisk('good.img', BOX)).toBe('the package is for model 30006, not for SIM25116A');
  expect(service.state).toBe(before);
  onDisk('good.img');
  expect([A, B].map((sn) => service.state.devices[sn]?.baseInfo.status)).toEqual([2, 2]);
});

test('a stalled upgrade says nothing more, and has failed when it is let go', () => {
  const { send, advance, cause } = startModel();
  send('POST vexhub/device/upgrade', { form: upload([{ sn: A }], firmware()) });
  advance(UPGRADE_MS / 2);
  cause(A, 'upgradeStall', { isStalled: true });
  expect(bodiesOf(advance(UPGRADE_MS), Tag.upgradeProgressTag)).toEqual([]);
  expect(send('GET node/upgrade/progress', { sn: A }).data.list[0]).toEqual({ result: 1, rate: 50 });
  cause(A, 'upgradeStall', { isStalled: false });
  expect(send('GET node/upgrade/progress', { sn: A }).data.list[0]).toEqual({ result: 3, rate: 50 });
  expect(send('GET node/summary', { sn: A }).data).toMatchObject({ version: 'V1.5.0', status: 1 });

  // An upgrade that is let go before its end does not go on either.
  send('POST vexhub/device/upgrade', { form: upload([{ sn: A }], firmware()) });
  for (const isStalled of [true, false]) cause(A, 'upgradeStall', { isStalled });
  expect(bodiesOf(advance(UPGRADE_MS + LAST_UPGRADE_STEPS_MS), Tag.upgradeProgressTag)).toEqual([]);
  expect(send('GET node/summary', { sn: A }).data).toMatchObject({ version: 'V1.5.0', status: 1 });
});

test.for([
  [1, 'Renamed', 'PRJ1'],
  [2, 'Stage left', ''],
] as const)('a factory reset of one device with mode %i leaves the others alone', ([mode, deviceName, identify]) => {
  const { send, advance, device } = startModel();
  const other = device(B);
  send('PUT node/general', { sn: A, body: { general: { name: 'Renamed' } } });
  const { reports } = send('POST node/factory-reset', { sn: A, body: { mode } });
  reports.push(...advance(ERASE_MS + RESTART_MS));
  expect(bodiesOf(reports, Tag.factoryResetProgressTag)).toEqual([{ status: 0 }, { status: 1 }]);
  expect(device(A).baseInfo).toMatchObject({ ...FREE, deviceName, projectInfo: { identify } });
  expect(device(B)).toEqual(other);
});

test.for([
  [
    'to keep all that it can',
    [2, 3, 4, 5],
    { ...FREE, deviceName: 'Renamed', projectInfo: { identify: 'PRJ1' } },
    true,
  ],
  ['to keep its address, and to restart', [1, 2], { online: 0, projectInfo: { identify: '' } }, true],
  ['to keep nothing', [], { ...FREE, deviceName: 'Front of house', projectInfo: { identify: '' } }, false],
] as const)('a factory reset follows its options %s', ([, types, baseInfo, keepsAddress]) => {
  const { send, advance, device } = startModel();
  const ethernet = {
    infos: [{ dhcp: 0, ip: '192.168.0.99', netmask: '255.255.255.0', gateway: '', autoDNS: 0, dns: [] }],
  };
  expect(send('PUT node/ethernet', { sn: DESK, body: { ethernet } }).code).toBe(0);
  send('PUT node/general', { sn: DESK, body: { general: { name: 'Renamed' } } });
  const options = [1, 2, 3, 4, 5].map((type) => ({ type, para: types.some((on) => on === type) ? 1 : 0 }) as const);
  expect(send('POST node/factory-reset', { sn: DESK, body: { options } }).code).toBe(0);
  advance(ERASE_MS);
  expect(device(DESK).baseInfo).toMatchObject(baseInfo);
  expect(device(DESK).networkPort.ip).toBe(keepsAddress ? '192.168.0.99' : '192.168.0.14');
});

test('a small desk takes an older package too, and loses its settings by it', () => {
  const { send, advance, device } = startModel();
  send('PUT node/general', { sn: DESK, body: { general: { name: 'Renamed' } } });
  const upgrade = (version: string) => {
    send('POST vexhub/device/upgrade', { form: upload([{ sn: DESK }], firmware(version, 29711)) });
    advance(UPGRADE_MS + LAST_UPGRADE_STEPS_MS);
    return device(DESK).baseInfo;
  };
  expect(upgrade('V1.10.0')).toMatchObject({ ...FREE, version: 'V1.10.0', deviceName: 'Renamed' });
  expect(upgrade('V1.9.0')).toMatchObject({ ...FREE, version: 'V1.9.0', deviceName: 'Front of house' });
});

test('a login is asked for only where somebody can log in', () => {
  const { send } = startModel();
  const control = () => send('PUT node/login-control', { sn: BOX, body: { mode: 1, status: 1 } }).code;
  const readMode = () => send('GET node/security-info', { sn: BOX }).data.securityInfo.deviceUseMode;
  expect([control(), readMode()]).toEqual([8210, 0]);
  const account = { username: 'crew', password: btoa('secret'), access: 1 } as const;
  expect(send('POST node/account', { sn: BOX, body: account }).code).toBe(0);
  expect(send('POST node/account', { sn: BOX, body: account }).code).toBe(8210);
  expect(send('GET node/account', { sn: BOX }).data).toEqual({ list: [{ username: 'crew', access: 1 }] });
  expect([control(), readMode()]).toEqual([0, 1]);
  expect(send('POST system/auth/login', { sn: BOX, body: { username: 'crew', password: btoa('secret') } }).code).toBe(
    0,
  );
});

test('a log export writes a file for each device, and says so when it cannot', () => {
  const { send, advance, device } = startModel();
  const folder = makeFolder({ taken: 'a file' });
  function exportTo(exportPath: string) {
    send('PUT vexhub/logexport/stream', { body: { snList: [A], exportPath, fileName: 'show' } });
    return bodiesOf(advance(LOG_EXPORT_MS), Tag.logExportProgressTag).at(-1);
  }
  expect(exportTo(`${folder}\\logs\\`)).toEqual({ nodeId: 1, progress: 100, status: 2 });
  expect(readdirSync(join(folder, 'logs'))).toEqual([`show-${A}.log`]);
  expect(exportTo(join(folder, 'taken'))).toMatchObject({ status: 4 });
  expect(device(A).baseInfo).toMatchObject(FREE);
});

test('a device that goes away during its log export leaves no file', () => {
  const { send, advance, cause } = startModel();
  const exportPath = makeFolder();
  send('PUT vexhub/logexport/stream', { body: { snList: [A, B], exportPath } });
  cause(B, 'condition', { online: 0 });
  expect(bodiesOf(advance(LOG_EXPORT_MS), Tag.logExportProgressTag).slice(-2)).toMatchObject([
    { status: 2 },
    { status: 4 },
  ]);
  expect(readdirSync(exportPath)).toEqual([`device-${A}.log`]);
});

test('a plug-in upgrade can be cancelled only early, and power names the devices that failed', () => {
  const { send, advance } = startModel();
  const readStatus = () => send('GET plugin/details', { sn: A, query: { pluginType: 1 } }).data.plugins[0]?.status;
  const upgrade = () => send('POST vexhub/plugin/upgrade', { form: upload([{ sn: A }]) });
  const cancel = () => send('POST plugin/upgrade/cancel', { sn: A, body: { pluginType: 1 } });

  const options = [A, BOX, 'GONE'].map((sn) => ({ sn, option: 1, pluginType: 1 }));
  expect(send('POST vexhub/plugin/power', { body: { options } }).data).toEqual({ failSNList: [BOX, 'GONE'] });
  expect([readStatus(), advance(2000).at(-1)?.body]).toEqual([2, { plugins: [{ type: 1, status: 1 }] }]);

  upgrade();
  expect([readStatus(), cancel().code, advance(10_000), readStatus()]).toEqual([3, 0, [], 1]);

  upgrade();
  advance(5000);
  expect(cancel().code).toBe(8210);
  expect([advance(5000).at(-1)?.body, readStatus()]).toEqual([{ plugins: [{ type: 1, status: 4, rate: 100 }] }, 2]);
});

test.for([7, 9, 12])('a plug-in upgrade ends with the fault %s, and the plug-in from before stays', (fault) => {
  const { send, cause, advance } = startModel();
  cause(A, 'pluginFault', { fault });
  send('POST vexhub/plugin/upgrade', { form: upload([{ sn: A }]) });
  expect(advance(10_000).at(-1)?.body).toEqual({ plugins: [{ type: 1, status: fault }] });
  expect(send('GET plugin/details', { sn: A, query: { pluginType: 1 } }).data.plugins[0]?.status).toBe(2);
});
