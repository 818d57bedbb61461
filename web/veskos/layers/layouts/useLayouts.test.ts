// @vitest-environment happy-dom
import { act, renderHook, waitFor } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { failedReply } from '../../api/client/serviceReply';
import { getLayersTemplate } from '../../api/endpoints/layers';
import { type ServiceConnection, serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { deviceManager } from '../../device/core/DeviceManager';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { DeviceRecord } from '../../foundation/types/device';
import type { LayerTemplate } from '../../foundation/types/layerTemplate';
import { mvrTemplates } from './layoutLibrary';
import { useLayouts } from './useLayouts';

vi.mock('../../api/endpoints/layers');

const SN = 'A';

const setConnection = (connection: ServiceConnection) => act(() => serviceConnectionAtom.set(connection));
beforeEach(() => {
  vi.mocked(getLayersTemplate).mockReset();
  setConnection({ state: 'connected' });
});

test('layouts that a service refused just after its start are read when it serves', async () => {
  GlobalInstances.getInstance().setDeviceManager(deviceManager);
  deviceManager.registerDevice('B');
  deviceManager.updateDeviceStoreByKey('B', DeviceStoreKey.baseInfo, {
    sn: 'B',
    online: DeviceOnlineState.online,
  } as DeviceRecord);
  const failure = failedReply('the service has only just started');
  vi.mocked(getLayersTemplate).mockResolvedValue(failure);
  setConnection({ state: 'refused', failure });
  const { result } = renderHook(() => useLayouts(mvrTemplates, 'B'));
  await waitFor(() => expect(result.current.failure).toBeDefined());

  vi.mocked(getLayersTemplate).mockResolvedValue({ code: 0, message: '', data: [] });
  setConnection({ state: 'connected' });
  await waitFor(() => expect(result.current).toEqual({ sn: 'B', templates: [] }));
});

test('the layouts of a device that was away at first are read when it comes back, and stay when it goes', async () => {
  GlobalInstances.getInstance().setDeviceManager(deviceManager);
  deviceManager.registerDevice(SN);
  const setOnline = (online: DeviceOnlineState) =>
    act(() => deviceManager.updateDeviceStoreByKey(SN, DeviceStoreKey.baseInfo, { sn: SN, online } as DeviceRecord));
  const answer = vi.mocked(getLayersTemplate);
  answer.mockResolvedValue(failedReply('the device is away'));

  setOnline(DeviceOnlineState.offline);
  const { result } = renderHook(() => useLayouts(mvrTemplates, SN));
  await waitFor(() => expect(result.current.failure).toBeDefined());

  const data = [{ templateId: 3 } as LayerTemplate];
  answer.mockResolvedValue({ code: 0, message: '', data });
  setOnline(DeviceOnlineState.online);
  await waitFor(() => expect(result.current).toMatchObject({ templates: [{ templateId: 3 }] }));
  expect(result.current.failure).toBeUndefined();

  const { templates } = result.current;
  setOnline(DeviceOnlineState.offline);
  expect([answer.mock.calls.length, result.current.templates]).toEqual([2, templates]);
});
