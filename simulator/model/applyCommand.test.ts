/*
 * Sends whole requests through the model and checks the reply, the reports and the state that come
 * back. Several tests compare states with toBe or ===, because a read or a refused request must
 * hand back the very same state object, not an equal copy. Incidents set through cause put a
 * device into a condition before a request is sent.
 */
import { expect, test } from 'vitest';
import { PASSWORD, startModel } from '../../tests/support/modelBench';
import { ENDPOINTS, type EndpointName } from '../../web/veskos/api/contract/index';
import { DeviceBusinessState } from '../../web/veskos/foundation/enums/device';
import { DeviceReportTag } from '../../web/veskos/foundation/enums/reportTags';
import { getToken } from './nodes/login';

const [A, B] = ['SIM30006A', 'SIM30006B'];
/**
 * Accepted and refused requests share this body, so a refusal can come only from the sender or the
 * condition of the device.
 */
const RENAME = { nodeId: 1, general: { name: 'New' } };

test('discovery lists every device and project; with device headers the answer is about that device', () => {
  const { send } = startModel();
  // The order counts: toMatchObject compares arrays place by place and by length, and the slices
  // below pick project members by position.
  const sns = [A, B, 'SIM25116A', 'SIM29711A', 'SIM25116B', 'SIM30006M', 'SIM30006N', 'SIM28942M'];
  sns.push('SIM25116L', 'SIM25116K', 'SIM29974M');
  sns.push('SIM28943P', 'SIM28943Q', 'SIM28944P', 'SIM28944Q', 'SIM5141P', 'SIM25115P', 'SIM29711B');
  expect(send('GET node/list-detail').data).toMatchObject({ list: sns.map((sn) => ({ sn })) });
  const inTechnicalCentre = [...sns.slice(5, 8), 'SIM29974M'];
  // The projects hold 4, 2, 4, 2 and 6 of the 18 devices. The last slice stops before SIM29711B,
  // which belongs to the second project.
  const members = [sns.slice(0, 4), ['SIM25116B', 'SIM29711B'], inTechnicalCentre, sns.slice(8, 10), sns.slice(11, -1)];
  expect(send('GET vexhub/project').data.list).toMatchObject(members.map((snList) => ({ snList })));
  expect(send('GET node/list-detail', { sn: B }).data).toMatchObject({ sn: B, connectUrl: 'http://127.0.0.12:8088' });
});

test("a change gives a new state for that device only, and a report with the request's seq and source", () => {
  const { send, device } = startModel();
  const logIn = (password: string) =>
    send('POST system/auth/login', { sn: B, body: { username: 'admin', password: btoa(password) } });
  expect(logIn('guess').code).toBe(8210);

  const untouched = device(A);
  const headers = { authorization: logIn(PASSWORD).data.token };
  // The seq travels from the request's headers through the cause of the change into the header of
  // the report.
  expect(send('PUT node/general', { sn: B, body: RENAME, seq: 7, headers }).reports[0]).toMatchObject({
    tag: DeviceReportTag.renameDeviceTag,
    header: { sn: B, seq: 7, source: 'page' },
    body: { deviceName: 'New' },
  });
  expect(device(B).baseInfo.deviceName).toBe('New');
  // Identity is checked here: a change to B must not even copy A.
  expect(device(A)).toBe(untouched);
});

// Each row holds a name, what differs in the request, the condition of the device, and the code
// and message expected.
test.for([
  ["another device's token", { headers: { authorization: getToken(A) } }, {}, 8210, 'invalid token'],
  ['no device', { sn: undefined }, {}, 8210, 'device offline'],
  ['an offline device', {}, { online: 0 }, 8210, 'device offline'],
  ['an upgrading device', {}, { status: DeviceBusinessState.underUpgrade }, 8257, 'device busy-33'],
] as const)('a request with %s is refused, and changes and reports nothing', ([, request, condition, ...refusal]) => {
  const { send, cause, service } = startModel();
  cause(B, 'condition', condition);
  // Taken after the incident, which may itself change the state.
  const before = service.state;
  // The row is spread last, so its undefined sn replaces B.
  const { code, message, reports } = send('PUT node/general', { sn: B, body: RENAME, ...request });
  expect([code, message, reports]).toEqual([...refusal, []]);
  expect(service.state).toBe(before);
});

test('a body that breaks the contract is refused with the field that is wrong, and without its value', () => {
  // The cast lets a number past the type check, so that the check at run time is what refuses it.
  const body = { username: 'admin', password: 907318 } as never;
  expect(startModel().send('POST system/auth/login', { sn: B, body })).toMatchObject({
    code: 8210,
    message: 'body.password must be string',
  });
});

test('a device that gets busy says so unasked, and can still be read', () => {
  const { send, cause } = startModel();
  const tags = [DeviceReportTag.BLOCK_STATUS_TAG, DeviceReportTag.blockStateInfoTag, DeviceReportTag.deviceBaseInfoTag];
  expect(cause(B, 'condition', { status: DeviceBusinessState.underUpgrade })).toMatchObject(
    tags.map((tag) => ({ tag, header: { sn: B, seq: 0 }, body: { status: 2 } })),
  );
  // Reading works because only writes have to pass requireWritable.
  expect(send('GET node/summary', { sn: B }).data.status).toBe(2);
});

test('no request crashes the model for lack of content, and no read changes anything', () => {
  const { send, service } = startModel();
  const names = Object.keys(ENDPOINTS) as EndpointName[];
  const seed = service.state;
  for (const sn of [undefined, ...Object.keys(seed.devices)]) {
    for (const name of names.filter((name) => name.startsWith('GET '))) {
      send(name, { sn });
      // Comparing to a boolean makes a failure show the endpoint's name rather than a diff of two
      // whole states.
      expect(service.state === seed, name).toBe(true);
    }
  }
  // Nothing is asserted, since a refusal is a valid reply here. Any other error is thrown on by
  // applyCommand and fails the test.
  for (const body of [undefined, null, {}, [], [{}], 'text'])
    for (const name of names) send(name, { sn: A, body: body as never });
});
