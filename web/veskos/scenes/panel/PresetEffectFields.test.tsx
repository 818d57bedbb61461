import '../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startLivePage } from '../../../../tests/support/livePage';
import { A, B } from '../../../../tests/support/showBench';
import { setDeviceReadiness } from '../../api/stores/projectDevices';
import * as presetFeatures from '../../device/capabilities/presetFeatures';
import { deviceManager } from '../../device/core/DeviceManager';
import { rereadSection } from '../../device/reread/rereadSection';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { PageLanguageProvider } from '../../foundation/ui/PageLanguage';
import { PresetEffectFields } from './PresetEffectFields';

test('an effect that could not be read says why and of which device, and can be read again', async () => {
  vi.spyOn(presetFeatures, 'supportsPresetSwitchEffect').mockReturnValue(true);
  const { service } = await startLivePage();
  service.faults.add({
    kind: 'refusal',
    endpoint: 'GET system/ctrl/preset-switch-effect',
    sn: B,
    code: 4711,
    times: 1,
  });
  onTestFinished(cleanup);
  render(<PresetEffectFields />, { wrapper: PageLanguageProvider });
  const { textContent } = await screen.findByRole('alert');
  expect(textContent).toMatch(new RegExp(`${readDeviceBaseInfo(B)?.deviceName}: .*4711`));
  fireEvent.click(screen.getByRole('button'));
  expect(await screen.findByRole('spinbutton')).toBeTruthy();
  expect(screen.queryByRole('alert')).toBeNull();
});

test('an effect that one of two devices has refused is shown as mixed, and can be chosen again as it is', async () => {
  vi.spyOn(presetFeatures, 'supportsPresetSwitchEffect').mockImplementation((sn) => sn === A || sn === B);
  const { service } = await startLivePage();
  const timeOf = (sn: string) => service.state.devices[sn]?.switchEffectInfo.time;
  onTestFinished(cleanup);
  render(<PresetEffectFields />, { wrapper: PageLanguageProvider });
  const field = await screen.findByRole<HTMLInputElement>('spinbutton');
  const enter = async () => {
    fireEvent.focus(field);
    fireEvent.change(field, { target: { value: '2.3' } });
    fireEvent.keyDown(field, { key: 'Enter' });
    fireEvent.blur(field);
  };
  service.faults.add({
    kind: 'refusal',
    endpoint: 'PUT system/ctrl/preset-switch-effect',
    sn: B,
    code: 8210,
    times: 1,
  });
  await enter();
  await expect.poll(() => timeOf(A)).toBe(2300);
  await expect.poll(() => field.value).not.toBe('2.3');
  await enter();
  await expect.poll(() => timeOf(B)).toBe(2300);
  await expect.poll(() => field.value).toBe('2.3');
});

test('an effect is not offered for some of the devices while the others are still being read', async () => {
  vi.spyOn(presetFeatures, 'supportsPresetSwitchEffect').mockImplementation(
    (sn = '') => [A, B].includes(sn) && readDeviceXml(sn) !== undefined,
  );
  const { service } = await startLivePage();
  const description = readDeviceXml(B);
  setDeviceReadiness(B, { stage: 'loading', percent: 20 });
  deviceManager.updateDeviceStoreByKey(B, DeviceStoreKey.xml, undefined);
  onTestFinished(cleanup);
  render(<PresetEffectFields />, { wrapper: PageLanguageProvider });
  await act(() => rereadSection(A, DeviceStoreKey.sceneEffectInfo));
  expect(screen.queryByRole('spinbutton')).toBeNull();

  act(() => {
    deviceManager.updateDeviceStoreByKey(B, DeviceStoreKey.xml, description);
    setDeviceReadiness(B, { stage: 'ready' });
  });
  const field = await screen.findByRole<HTMLInputElement>('spinbutton');
  fireEvent.focus(field);
  fireEvent.change(field, { target: { value: '2.3' } });
  fireEvent.blur(field);
  await expect.poll(() => [A, B].map((sn) => service.state.devices[sn]?.switchEffectInfo.time)).toEqual([2300, 2300]);
});
