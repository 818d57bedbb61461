import { expect, test, vi } from 'vitest';
import { getNodeSecurityInfo } from '../../api/endpoints/deviceList';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { getCachedDeviceToken } from '../core/accessToken';
import { checkDeviceUseMode } from './deviceUseMode';

vi.mock('../../api/endpoints/deviceList');
vi.mock('../core/accessToken');

const device = { sn: 'A', online: DeviceOnlineState.online, ip: '10.0.0.1', port: 8088, protocol: 'http' };
const answers = (code: number, deviceUseMode: number) =>
  vi.mocked(getNodeSecurityInfo).mockResolvedValue({ code, message: '', data: { securityInfo: { deviceUseMode } } });

test('only a device that can be asked, and says so, has a use mode', async () => {
  answers(0, 1);
  expect(await checkDeviceUseMode(device)).toBe(false);
  vi.mocked(getCachedDeviceToken).mockReturnValue('token-a');
  expect(await checkDeviceUseMode({ ...device, online: DeviceOnlineState.offline })).toBe(false);
  expect(await checkDeviceUseMode(device, [{ sn: 'A' }])).toBe(false);
  expect(getNodeSecurityInfo).not.toHaveBeenCalled();

  expect(await checkDeviceUseMode(device)).toBe(true);
  const { sn: _sn, online: _online, ...address } = device;
  expect(getNodeSecurityInfo).toHaveBeenCalledWith({ nodeId: 1 }, { ...address, token: 'token-a' });
  answers(0, 0);
  expect(await checkDeviceUseMode(device)).toBe(false);
  answers(500, 1);
  expect(await checkDeviceUseMode(device)).toBe(false);
});
