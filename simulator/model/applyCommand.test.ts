import { expect, test } from 'vitest';
import { DeviceBusinessState } from '../../web/veskos/foundation/enums/device';
import { DeviceReportTag } from '../../web/veskos/foundation/enums/reportTags';
import { applyCommand } from './applyCommand';
import { changeCondition } from './changeCondition';
import { createSeed } from './createSeed';

const SEED = createSeed('127.0.0');
const B = { ip: '127.0.0.12', port: '8088' };
const LOGIN = { username: 'admin', password: btoa('secret') };
const RENAME = { general: { name: 'New' } };

function send(name: string, headers: Record<string, string> = {}, body?: unknown, state = SEED) {
  const [method = '', path = ''] = name.split(' ');
  return applyCommand(state, { method, path, query: {}, headers, body }, { password: 'secret' });
}
const logIn = (device: typeof B) =>
  (send('POST system/auth/login', device, LOGIN).reply.data as { token: string }).token;

test('discovery lists every device and project; with device headers the answer is about that device', () => {
  const sns = ['SIM30006A', 'SIM30006B', 'SIM25116A', 'SIM29711A', 'SIM25116B'];
  expect(send('GET node/list-detail', { ip: '' }).reply.data).toMatchObject({ list: sns.map((sn) => ({ sn })) });
  expect(send('GET vexhub/project').reply.data).toMatchObject({
    list: [{ snList: sns.slice(0, 4) }, { snList: sns.slice(4) }],
  });
  expect(send('GET node/list-detail', B).reply.data).toMatchObject({
    sn: 'SIM30006B',
    connectUrl: 'http://127.0.0.12:8088',
  });
  expect(send('GET node/summary', B).reply.data).toMatchObject({ version: 'V1.5.0', status: 1, nodeId: 1 });
});

test("a change gives a new state for that device only, and a report with the request's seq and source", () => {
  const { state, reports } = send(
    'PUT node/general',
    { ...B, authorization: logIn(B), seq: '7', source: 'page' },
    RENAME,
  );
  expect(reports).toEqual([
    {
      tag: DeviceReportTag.renameDeviceTag,
      header: { sn: 'SIM30006B', seq: 7, source: 'page' },
      body: { deviceName: 'New', ...RENAME },
    },
  ]);
  expect([state, SEED].map(({ devices }) => devices.SIM30006B?.baseInfo.deviceName)).toEqual(['New', 'Stage right']);
  expect(state.devices.SIM30006A).toBe(SEED.devices.SIM30006A);
});

test.for([
  [
    'a wrong password',
    'POST system/auth/login',
    B,
    { ...LOGIN, password: btoa('guess') },
    {},
    'wrong user name or password',
  ],
  [
    "another device's token",
    'PUT node/general',
    { ...B, authorization: logIn({ ...B, ip: '127.0.0.11' }) },
    RENAME,
    {},
    'invalid token',
  ],
  ['no device', 'PUT node/general', {}, RENAME, {}, 'device offline'],
  ['an offline device', 'GET node/summary', B, undefined, { online: 0 }, 'device offline'],
  ['a wrong body', 'PUT node/general', B, { name: 'New' }, {}, 'general.name must be a text'],
  ['an upgrade', 'PUT node/general', B, RENAME, { status: DeviceBusinessState.underUpgrade }, 'device busy-33'],
] as const)('%s is refused, and changes and reports nothing', ([, name, headers, body, condition, message]) => {
  const before = changeCondition(SEED, 'SIM30006B', condition).state;
  const { state, reply, reports } = send(name, headers, body, before);
  expect([reply.code, reply.message, reports]).toEqual([message.includes('busy') ? 8257 : 8210, message, []]);
  expect(state).toBe(before);
});

test('a device that gets busy says so unasked, and can still be read', () => {
  const { state, reports } = changeCondition(SEED, 'SIM30006B', { status: DeviceBusinessState.underUpgrade });
  const tags = [DeviceReportTag.BLOCK_STATUS_TAG, DeviceReportTag.tag050107, DeviceReportTag.tag050106];
  expect(reports).toMatchObject(tags.map((tag) => ({ tag, header: { sn: 'SIM30006B', seq: 0 }, body: { status: 2 } })));
  expect(send('GET node/summary', B, undefined, state).reply.data).toMatchObject({ status: 2 });
});
