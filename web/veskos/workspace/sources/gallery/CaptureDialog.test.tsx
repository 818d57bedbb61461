import '../../../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { deviceManager } from '../../../device/core/DeviceManager';
import { GalleryState } from '../../../foundation/enums/source';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { CaptureDialog } from './CaptureDialog';

const A = 'SIM30006A';

afterEach(cleanup);

test('a programme can be captured once the device has its gallery ready, under a name that is free there', async () => {
  await startLiveConsole();
  const [picture] = deviceManager.getDeviceStoreByKey(A, DeviceStoreKey.pictureList) ?? [];
  if (!picture) throw new Error('There is no picture.');
  deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.galleryState, GalleryState.loading);
  render(<CaptureDialog sn={A} screen={{ screenId: 2, name: 'Left wing' }} onClose={() => {}} />);
  const name = () => document.querySelector<HTMLInputElement>('#capture-name')?.value;
  expect(document.querySelector('[role=alert]')?.textContent).toContain('Initializing gallery');
  expect(name()).toBe('Capture-1');

  const taken = { ...picture, general: { ...picture.general, name: 'Capture-1' } };
  deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.pictureList, [taken]);
  deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.galleryState, GalleryState.ready);
  await expect.poll(() => document.querySelector('[role=alert]')).toBeNull();
  expect(name()).toBe('Capture-2');
});
