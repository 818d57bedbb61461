// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { toastStore } from '../../../kit/toast/toast';
import type { ChangeReply } from '../../api/client/serviceReply';
import { deviceManager } from '../../device/core/DeviceManager';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { PictureType } from '../../foundation/enums/source';
import { registerDeviceDirectory } from '../../foundation/instances/currentDevice';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { DeviceRecord } from '../../foundation/types/device';
import { uploadPicture } from './uploadPicture';
import { usePictureFileUpload } from './usePictureFileUpload';

vi.mock(import('./uploadPicture'), async (load) => ({ ...(await load()), uploadPicture: vi.fn() }));

const setStatus = (status: DeviceBusinessState) =>
  deviceManager.updateDeviceStoreByKey('A', DeviceStoreKey.baseInfo, { sn: 'A', status } as DeviceRecord);
const answer = (code: number) =>
  vi.mocked(uploadPicture).mockResolvedValue({ code, message: '', data: null } as ChangeReply);
const picture = (name: string) => new File(['picture'], name, { type: 'image/png' });

beforeEach(() => {
  vi.mocked(uploadPicture).mockReset();
  GlobalInstances.getInstance().setDeviceManager(deviceManager);
  deviceManager.registerDevice('A');
  setStatus(DeviceBusinessState.businessFree);
  vi.stubGlobal('createImageBitmap', async () => ({ width: 640, height: 360, close() {} }));
  return registerDeviceDirectory({ getCurrentDevice: () => ({ sn: 'A' }) });
});

function startUpload() {
  const { result } = renderHook(() => usePictureFileUpload(PictureType.BKG));
  return {
    upload: (...names: string[]) => act(() => result.current[0](names.map(picture))),
    readState: () => result.current[1],
  };
}

test('a file of one name is sent once, but again after the device was busy', async () => {
  answer(ReplyCode.success);
  const { upload, readState } = startUpload();
  setStatus(DeviceBusinessState.isBusy);
  await upload('One.png', 'Two.png');
  expect(uploadPicture).not.toHaveBeenCalled();
  expect(toastStore.getState().newest?.text).toBe(formatMessage({ id: 'device-is-busy' }));

  setStatus(DeviceBusinessState.businessFree);
  await upload('One.png', 'Two.png');
  await upload('One.png');
  expect(uploadPicture).toHaveBeenCalledOnce();
  expect(uploadPicture).toHaveBeenCalledWith(
    expect.objectContaining({ size: { width: 640, height: 360 } }),
    PictureType.BKG,
    expect.anything(),
  );
  expect(readState()).toEqual({ total: 2, isComplete: false, hasFailed: false });
});

test.for([
  [ReplyCode.cancelled, { tipId: 'picture-import-cancel', isComplete: true, hasFailed: false }],
  [500, { tipId: 'picture-import-interrupt', isComplete: true, hasFailed: true }],
] as const)('an upload that ends with %i says so', async ([code, state]) => {
  answer(code);
  const { upload, readState } = startUpload();
  await upload('One.png');
  expect(readState()).toMatchObject(state);
});

test('a damaged file is told and not sent', async () => {
  vi.stubGlobal('createImageBitmap', () => Promise.reject(new Error('damaged')));
  const { upload, readState } = startUpload();
  await upload('One.png', 'Two.png');
  expect(readState()).toMatchObject({ tipId: 'import-files-damaged-tip' });
  expect(uploadPicture).not.toHaveBeenCalled();
});
