import { once } from 'node:events';
import { readdirSync } from 'node:fs';
import { get, type OutgoingHttpHeaders } from 'node:http';
import type { Socket } from 'node:net';
import { expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { claimRun, holdPort, makeFolder, simulate } from '../tests/support/isolatedRun';
import { quickParse } from '../web/common/frames/index';
import { DeviceBusinessState, ModelId } from '../web/veskos/foundation/enums/device';
import { DeviceReportTag } from '../web/veskos/foundation/enums/reportTags';
import { JOIN_PATH, JOIN_PROTOCOL, type ToService, writeMessage } from './deviceServers/protocol';
import { type Simulator, startSimulator } from './startSimulator';

const rename = (simulator: Simulator, sn: string, name: string) =>
  fetch(`${simulator.httpUrl}/vesko/v1/node/general`, {
    method: 'PUT',
    headers: { ip: simulator.service.state.devices[sn]?.baseInfo.ip ?? '' },
    body: JSON.stringify({ general: { name } }),
    signal: AbortSignal.timeout(2000),
  });
const nameOf = ({ service }: Simulator, sn: string) => service.state.devices[sn]?.baseInfo.deviceName;
const control = ({ httpUrl }: Simulator, method: string, path: string, body?: object) =>
  fetch(`${httpUrl}/simulator/${path}`, { method, body: JSON.stringify(body) });

async function listen(url: string) {
  const socket = new WebSocket(`${url}/vesko/v1/vexhub/ws`, { rejectUnauthorized: false });
  const reports: [number, unknown][] = [];
  socket.on('message', (frame: Buffer) =>
    reports.push([quickParse(frame).tlv2.commandCode, quickParse(frame).tlv2.jsonData]),
  );
  await once(socket, 'open');
  return { socket, reports };
}

test('every socket gets every report that is not lost, in order, and an answer to its heartbeat', async () => {
  const simulator = await simulate(await claimRun());
  const [plain, secure] = await Promise.all([listen(simulator.httpUrl), listen(simulator.httpsUrl)]);
  simulator.service.faults.add({ kind: 'dropReports', times: 1 });
  for (const name of ['lost', 'one', 'two']) await rename(simulator, 'SIM30006A', name);

  const greeting = Object.values(simulator.service.state.devices)
    .filter(({ screenList }) => screenList.length > 0)
    .map(({ liveBkgSourceList }) => liveBkgSourceList.map(({ name }) => ({ name })));
  expect(greeting).toContainEqual([{ name: 'Ambient loop' }]);
  const expected = [
    ...greeting.map((list) => [DeviceReportTag.liveBkgListTag, list]),
    // These are the keys of the service's own desk and of the two small ones.
    ...[87, 78, 78].map((length) => [DeviceReportTag.keysStateTag, expect.objectContaining({ length })]),
    [DeviceReportTag.picturePollingTag, expect.objectContaining({ startId: 1 })],
    ...['one', 'two'].map((deviceName) => [DeviceReportTag.renameDeviceTag, { deviceName }]),
  ];
  await expect.poll(() => [plain.reports, secure.reports]).toMatchObject([expected, expected]);
  plain.socket.send('anything');
  await expect.poll(() => plain.reports.at(-1)).toEqual([0, {}]);
  await Promise.all([once(secure.socket, 'close'), control(simulator, 'DELETE', 'sockets')]);
});

test.runIf(process.platform === 'linux')(
  "a device's own address names it, also for a page of another origin",
  async () => {
    const run = await claimRun();
    await simulate(run);
    const origin = `http://127.0.0.1:${run.ports.page}`;
    const url = `http://${run.deviceNetwork}.13:8088/vesko/v1/node/list-detail`;
    expect(await (await fetch(url)).json()).toMatchObject({ code: 0, data: { sn: 'SIM25116A' } });
    const { headers } = await fetch(url, {
      method: 'OPTIONS',
      headers: { origin, 'access-control-request-headers': 'ip' },
    });
    expect(['origin', 'headers'].map((name) => headers.get(`access-control-allow-${name}`))).toEqual([origin, 'ip']);
  },
);

test.for([
  [{ kind: 'refusal', code: 8257 }, 'code 8257'],
  [{ kind: 'httpStatus', status: 500 }, 'status 500'],
  [{ kind: 'delay', delayMs: 5000 }, 'TimeoutError'],
  [{ kind: 'drop' }, 'TimeoutError'],
  [{ kind: 'disconnect' }, 'TypeError'],
] as const)('the fault %j meets its device once', async ([fault, outcome]) => {
  const simulator = await simulate(await claimRun());
  await control(simulator, 'POST', 'faults', { ...fault, endpoint: 'PUT node/general', sn: 'SIM30006B', times: 1 });
  const tryOn = (sn: string) =>
    rename(simulator, sn, 'New').then(
      async (reply) => (reply.ok ? `code ${(await reply.json()).code}` : `status ${reply.status}`),
      (error) => error.name,
    );
  expect([await tryOn('SIM30006A'), await tryOn('SIM30006B'), nameOf(simulator, 'SIM30006B')]).toEqual([
    'code 0',
    outcome,
    'Stage right',
  ]);
  expect(await tryOn('SIM30006B')).toBe('code 0');
});

test.for([
  ['garbage', 'SyntaxError', 'Stage left'],
  ['cutOff', 'TypeError', 'New'],
  ['stall', 'TimeoutError', 'New'],
] as const)('with the fault %s an answer begins and cannot be read', async ([kind, error, name]) => {
  const simulator = await simulate(await claimRun());
  simulator.service.faults.add({ kind });
  const answer = await rename(simulator, 'SIM30006A', 'New');
  await expect(answer.json()).rejects.toMatchObject({ name: error });
  expect(nameOf(simulator, 'SIM30006A')).toBe(name);
});

test('only the pages of the console and of the simulator reach requests and reports, and none the switches', async () => {
  const run = await claimRun();
  const { httpUrl, deskUrl } = await simulate(run);
  const [page, other] = [run.ports.page + 19, run.ports.page - 1].map((port) => `http://127.0.0.1:${port}`);
  const statusOf = (url: string, headers: OutgoingHttpHeaders) =>
    new Promise((resolve) => get(url, { headers }, (reply) => resolve(reply.resume().statusCode)));
  const project = `${httpUrl}/vesko/v1/vexhub/project`;
  const crossSite = { 'sec-fetch-site': 'cross-site' };
  const cases: [url: string, headers: OutgoingHttpHeaders, status: number][] = [
    [project, {}, 200],
    [project, { origin: page }, 200],
    [project, { ...crossSite, referer: `${page}/web/` }, 200],
    [project, { origin: other }, 403],
    [project, { origin: 'null' }, 403],
    [project, { origin: 'http://127.0.0.1.example.com' }, 403],
    [project, { ...crossSite, referer: 'https://example.com/' }, 403],
    [project, crossSite, 403],
    [project, { ...crossSite, 'sec-fetch-dest': 'document' }, 403],
    [project, { host: 'example.com' }, 403],
    [deskUrl, { ...crossSite, 'sec-fetch-dest': 'document' }, 200],
    [deskUrl, { ...crossSite, 'sec-fetch-dest': 'iframe' }, 403],
    [`${httpUrl}/simulator/state`, { origin: page }, 404],
  ];
  for (const [url, headers, status] of cases)
    expect(await statusOf(url, headers), JSON.stringify(headers)).toBe(status);
  const socket = new WebSocket(`${httpUrl}/vesko/v1/vexhub/ws`, { origin: 'https://example.com' });
  await expect(once(socket, 'open')).rejects.toThrow('socket hang up');
});

test('unknown requests are accepted and noted; wrong switches are refused', async () => {
  const simulator = await simulate(await claimRun());
  expect(await (await fetch(`${simulator.httpUrl}/vesko/v1/no/such`)).json()).toMatchObject({ code: 0, data: {} });
  expect(simulator.service.complaints.delete('unknown request GET no/such')).toBe(true);
  const replies = [
    control(simulator, 'POST', 'faults', { kind: 'delay' }),
    control(simulator, 'POST', 'devices/none/condition', {}),
  ];
  expect((await Promise.all(replies)).map(({ status }) => status)).toEqual([400, 400]);
});

test('the state outlasts a restart, on the addresses of the new run and without the work under way', async () => {
  const dataFolder = makeFolder();
  const first = await simulate(await claimRun(), { dataFolder });
  await Promise.all([
    rename(first, 'SIM30006A', 'Kept'),
    control(first, 'POST', 'devices/SIM30006B/condition', { online: 0 }),
    control(first, 'POST', 'devices/SIM25116A/condition', { status: DeviceBusinessState.underUpgrade }),
  ]);
  expect(first.service.state.devices.SIM25116A?.baseInfo.status).toBe(DeviceBusinessState.underUpgrade);
  await first.stop();

  const run = await claimRun();
  expect((await simulate(run, { dataFolder })).service.state.devices).toMatchObject({
    SIM30006A: { baseInfo: { deviceName: 'Kept', ip: `${run.deviceNetwork}.11` } },
    SIM30006B: { baseInfo: { online: 0 } },
    SIM25116A: { baseInfo: { status: DeviceBusinessState.businessFree } },
  });
});

test('a damaged state is put aside, and a failed start keeps no port', async () => {
  const [run, dataFolder] = [await claimRun(), makeFolder({ 'state.json': '{"devices' })];
  const blocker = await holdPort(run.ports.http);
  await expect(simulate(run)).rejects.toThrow('EADDRINUSE');
  await once(blocker.close(), 'close');
  expect(nameOf(await simulate(run, { dataFolder }), 'SIM30006A')).toBe('Stage left');
  expect(readdirSync(dataFolder)).toContainEqual(expect.stringContaining('state.json.damaged'));
});

test('where the devices have no addresses, as on macOS, that is said in a line and not for each device', async () => {
  const warn = vi.fn();
  const simulator = await startSimulator({ ...(await claimRun()), deviceNetwork: '198.51.100', warn });
  await simulator.stop();
  expect(warn.mock.calls).toEqual([
    [expect.stringMatching(/^\d+ devices .* 198\.51\.100\.11:8088$/)],
    [expect.stringMatching(/^\d+ companion pages .* 198\.51\.100\.11:\d+$/)],
  ]);
});

test('a device whose process loses its connection at once leaves, and takes nothing with it', async () => {
  const { httpUrl, service } = await simulate(await claimRun());
  const asked = get(new URL(JOIN_PATH, httpUrl), { headers: { Connection: 'Upgrade', Upgrade: JOIN_PROTOCOL } });
  const [, socket] = (await once(asked, 'upgrade')) as [unknown, Socket];
  const identity = { modelId: ModelId.Fyrn3, sn: 'VD1', ip: '127.1.0.1', port: 1, deviceName: 'Rehearsal' };
  writeMessage<ToService>(socket, { join: identity });
  await expect.poll(() => service.state.devices.VD1).toBeDefined();
  socket.resetAndDestroy();
  await expect.poll(() => service.state.devices.VD1).toBeUndefined();
});
