import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { deviceManager } from '../../../device/core/DeviceManager';
import { GalleryState } from '../../../foundation/enums/source';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { CaptureDialog } from './CaptureDialog';

// The page's requests need the network of the test process, which a whole simulated browser would replace.
vi.hoisted(async () => {
  const { Window } = await import('happy-dom');
  const window = new Window();
  const names = ['document', 'Element', 'HTMLElement', 'SVGElement', 'Node', 'ShadowRoot', 'getComputedStyle'] as const;
  Object.assign(globalThis, Object.fromEntries(names.map((name) => [name, window[name]])), { window });
});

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
