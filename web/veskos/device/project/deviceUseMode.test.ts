/*
 * Checks that the use mode is read from a device only after the guards on state, login and token
 * have passed, with both the endpoint and the token lookup mocked.
 */
import { expect, test, vi } from 'vitest';
import { getNodeSecurityInfo } from '../../api/endpoints/deviceList';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { getCachedDeviceToken } from '../core/accessToken';
import { checkDeviceUseMode } from './deviceUseMode';

vi.mock('../../api/endpoints/deviceList');
vi.mock('../core/accessToken');

const device = { sn: 'A', online: DeviceOnlineState.online };
const answers = (code: number, deviceUseMode: number) =>
  vi.mocked(getNodeSecurityInfo).mockResolvedValue({ code, message: '', data: { securityInfo: { deviceUseMode } } });

test('only a device that can be asked, and says so, has a use mode', async () => {
  // The answer would give true, but the mocked token lookup still returns undefined.
  answers(0, 1);
  expect(await checkDeviceUseMode(device)).toBe(false);
  vi.mocked(getCachedDeviceToken).mockReturnValue('token-a');
  expect(await checkDeviceUseMode({ ...device, online: DeviceOnlineState.offline })).toBe(false);
  expect(await checkDeviceUseMode(device, [{ sn: 'A' }])).toBe(false);
  // Proves that the guards gave the results above, so it must come before the first call that gets
  // through.
  expect(getNodeSecurityInfo).not.toHaveBeenCalled();

  expect(await checkDeviceUseMode(device)).toBe(true);
  answers(0, 0);
  expect(await checkDeviceUseMode(device)).toBe(false);
  answers(500, 1);
  expect(await checkDeviceUseMode(device)).toBe(false);
});
