import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { deviceManager } from '../../../device/core/DeviceManager';
import { GalleryState, LayerSourceType } from '../../../foundation/enums/source';
import { LocaleId } from '../../../foundation/messages/localeId';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { useInputSourceStore } from '../../../inputs/sources/inputSourceStore';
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

test('an input whose card is pulled is not captured, and none is chosen in its place', async () => {
  await startLiveConsole();
  const [first, second] = ['Camera', 'Laptop'].map((name, at) => ({
    sourceId: at + 1,
    sourceType: LayerSourceType.input,
    name,
    signal: at === 1 && { tone: 'good' },
  }));
  const offer = (...sources: unknown[]) =>
    act(() => useInputSourceStore.setState({ inputInterfaceList: { [A]: { sources } } } as never));
  offer(first, second);
  await setPageLanguage(LocaleId.enUS);
  render(<CaptureDialog sn={A} onClose={() => {}} />, { wrapper: PageLanguageProvider });
  const readChosen = () => document.querySelector('.ant-select-content')?.textContent;
  expect(readChosen()).toBe('Laptop');
  offer(first);
  expect(readChosen()).toBe('');
  expect(document.querySelector('[role=alert]')?.textContent).toBe('Please select');
});
