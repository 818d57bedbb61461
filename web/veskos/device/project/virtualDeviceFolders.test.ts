import { afterEach, expect, test, vi } from 'vitest';
import { DeviceSeriesType, ModelId } from '../../foundation/enums/device';
import { logger } from '../../foundation/logging/logger';
import { getVirtualDeviceServerDirName, removeVirtualDeviceFolders } from './virtualDeviceFolders';

vi.mock('../../foundation/logging/logger');
afterEach(() => void vi.unstubAllGlobals());

test.for([
  [{ modelId: ModelId.Selm1 }, 'VeskoServer'],
  [{ modelId: ModelId.Fyrn2 }, 'VeskoServer'],
  [{ modelId: ModelId.Fyrn3 }, 'bxserver'],
  [{ modelId: ModelId.Morv }, 'bxserver'],
  [{ modelId: ModelId.Morv, seriesType: DeviceSeriesType.Fyrn }, 'VeskoServer'],
] as const)('the server of %j is %s', ([device, folder]) => {
  expect(getVirtualDeviceServerDirName(device)).toBe(folder);
});

test('an unknown series is told, and has the older server', () => {
  expect(getVirtualDeviceServerDirName({ modelId: 1 })).toBe('VeskoServer');
  expect(logger.warn).toHaveBeenCalledOnce();
});

test('the folders of one virtual device are deleted, never those of all', async () => {
  const deleteFolderRecursive = vi.fn();
  vi.stubGlobal('window', { desktopBridge: { deleteFolderRecursive } });
  await removeVirtualDeviceFolders('SIM1', ModelId.Fyrn3, 'C:\\Vesko\\');
  await removeVirtualDeviceFolders('SIM1', ModelId.Selm1, '/var/vesko');
  const deleted = deleteFolderRecursive.mock.calls.flat();
  expect(deleted).toEqual([
    'C:\\Vesko\\data\\bxserver\\SIM1',
    'C:\\Vesko\\log\\bxserver\\SIM1',
    '/var/vesko/data/VeskoServer/SIM1',
    '/var/vesko/log/VeskoServer/SIM1',
  ]);
  for (const sn of ['', '..', 'a/b', 'a\\b']) {
    await expect(removeVirtualDeviceFolders(sn, ModelId.Fyrn3, '/var/vesko')).rejects.toThrow('serial number');
  }
  expect(deleteFolderRecursive).toHaveBeenCalledTimes(4);
});
