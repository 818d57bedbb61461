import { expect, test, vi } from 'vitest';
import { holdReplies } from '../../../../tests/support/holdReplies';
import { startLivePage } from '../../../../tests/support/livePage';
import { DeviceWorkMode } from '../../foundation/enums/device';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { isDeviceVersionMismatch } from './isDeviceVersionMismatch';
import { createAccount, hasUserAccess, onLoginControlSwitch, readUserMode, useUserModeStore } from './userAccounts';

const [A, BOX, HIRED] = ['SIM30006A', 'SIM25116A', 'SIM28943P'];

test('login control is switched on only where somebody can log in, and a refusal takes it back', async () => {
  const { service, toasts } = await startLivePage();
  const status = (sn: string) => useUserModeStore.getState().loginControlStatus[sn];
  await Promise.all([A, BOX].map(readUserMode));
  expect([hasUserAccess(A), hasUserAccess(BOX), hasUserAccess(undefined)]).toEqual([true, false, true]);

  const ask = vi.fn();
  await onLoginControlSwitch(BOX, true, ask);
  expect([ask.mock.calls.length, status(BOX), service.state.devices[BOX]?.loginControl]).toEqual([1, 0, 0]);
  expect(await createAccount(BOX, 'crew', 'pässword')).toBeUndefined();
  await onLoginControlSwitch(BOX, true, ask);
  expect([ask.mock.calls.length, status(BOX), service.state.devices[BOX]?.loginControl]).toEqual([1, 1, 1]);

  service.faults.add({ kind: 'delay', delayMs: 500, endpoint: 'PUT node/login-control', times: 1 });
  await Promise.all([onLoginControlSwitch(BOX, false, ask), readUserMode(BOX)]);
  expect(status(BOX)).toBe(0);
  await onLoginControlSwitch(BOX, true, ask);

  service.faults.add({ kind: 'refusal', code: 8210, endpoint: 'PUT node/login-control', times: 1 });
  const refused = onLoginControlSwitch(BOX, false, ask);
  expect(status(BOX)).toBe(0);
  await refused;
  expect([status(BOX), toasts.at(-1)]).toEqual([1, expect.stringContaining('Side wall')]);

  service.faults.add({ kind: 'refusal', code: 8210, endpoint: 'PUT node/login-control', times: 2 });
  await Promise.all([false, true].map((isOn) => onLoginControlSwitch(BOX, isOn, ask)));
  expect([status(BOX), service.state.devices[BOX]?.loginControl]).toEqual([1, 1]);

  // Only the answer gets lost, so the device has let go.
  service.faults.add({ kind: 'cutOff', endpoint: 'PUT node/login-control', times: 1 });
  await onLoginControlSwitch(BOX, false, ask);
  expect([status(BOX), service.state.devices[BOX]?.loginControl]).toEqual([0, 0]);

  service.faults.add({ kind: 'refusal', code: 77, endpoint: 'GET node/account', times: 1 });
  expect(await readUserMode(A)).toMatchObject({ code: 77 });
  expect(hasUserAccess(A)).toBe(true);
});

test('a new account does not vanish by a slow list from before, which would ask for another one', async () => {
  const { service } = await startLivePage();
  const old = holdReplies(service, 'GET node/account', 1);
  const slow = readUserMode(BOX);
  await expect.poll(() => old.held).toBe(1);
  expect(await createAccount(BOX, 'crew', 'pässword')).toBeUndefined();
  old.open();
  await slow;
  const ask = vi.fn();
  await onLoginControlSwitch(BOX, true, ask);
  expect([ask.mock.calls.length, service.state.devices[BOX]?.loginControl]).toEqual([0, 1]);
});

test('a device outside the project still tells its licence, its pair and its versions', async () => {
  const { service } = await startLivePage();
  const read = () => readDeviceBaseInfo(HIRED);
  service.cause(HIRED, 'licence', { owner: 'hire' });
  await expect.poll(() => read()?.authorInfo).toEqual({ owner: 'hire' });

  service.cause(HIRED, 'backupPair', { masterSn: HIRED, slaveSn: BOX });
  await expect.poll(() => readDeviceBaseInfo(BOX)?.deviceBackup?.master.sn).toBe(HIRED);
  service.cause(BOX, 'backupPair', {});
  await expect.poll(() => readDeviceBaseInfo(BOX)?.deviceBackup?.master.sn).toBe('');
  expect(read()?.deviceBackup?.slave).toEqual([{ sn: BOX }]);

  expect(isDeviceVersionMismatch(HIRED)).toBe(false);
  service.cause(HIRED, 'versionMatching', { minMatchingVersion: '10.0' });
  service.cause(HIRED, 'workMode', { workMode: DeviceWorkMode.photoelectricConversion });
  await expect.poll(() => [isDeviceVersionMismatch(HIRED), read()?.mode?.workMode]).toEqual([true, 8]);
});
