import { setTimeout } from 'node:timers/promises';
import { beforeEach, expect, test, vi } from 'vitest';
import { startLivePage } from '../../../../tests/support/livePage';
import { A, B } from '../../../../tests/support/showBench';
import * as presetFeatures from '../../device/capabilities/presetFeatures';
import { deviceManager } from '../../device/core/DeviceManager';
import { rereadSection } from '../../device/reread/rereadSection';
import { SwitchEffectType } from '../../foundation/enums/presets';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { updateSwitchEffect } from './presetEffect';

const readEffect = (sn: string) => rereadSection(sn, DeviceStoreKey.sceneEffectInfo);

beforeEach(() => void vi.spyOn(presetFeatures, 'supportsPresetSwitchEffect').mockReturnValue(true));

test('the preset effect is set on all devices, and one that refuses it keeps its own', async () => {
  const { service } = await startLivePage();
  const readShown = () => [A, B].map((sn) => deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.sceneEffectInfo));
  const slow = { type: SwitchEffectType.FADE, time: 2300 };
  await Promise.all([A, B].map(readEffect));
  await updateSwitchEffect([A, B], slow);
  expect(readShown()).toEqual([slow, slow]);

  service.faults.add({ kind: 'refusal', endpoint: 'PUT system/ctrl/preset-switch-effect', sn: A, code: 8210 });
  const quick = { ...slow, time: 100 };
  await updateSwitchEffect([A, B], quick);
  expect(readShown()).toEqual([slow, quick]);

  // Only the answer gets lost, so the device has the new effect.
  service.faults.clear();
  service.faults.add({ kind: 'cutOff', endpoint: 'PUT system/ctrl/preset-switch-effect', sn: A, times: 1 });
  await updateSwitchEffect([A, B], quick);
  await expect.poll(readShown).toEqual([quick, quick]);
});

test('an answer that comes late does not take back what was chosen meanwhile', async () => {
  const { service } = await startLivePage();
  const answer = service.answer.bind(service);
  vi.spyOn(service, 'answer').mockImplementation(async (command) => {
    const result = await answer(command);
    if (command.name === 'GET system/ctrl/preset-switch-effect') await setTimeout(300);
    return result;
  });
  const chosen = { type: SwitchEffectType.FADE, time: 4100 };
  await readEffect(A);
  await Promise.all([readEffect(A), setTimeout(100).then(() => updateSwitchEffect([A], chosen))]);
  expect(deviceManager.getDeviceStoreByKey(A, DeviceStoreKey.sceneEffectInfo)).toEqual(chosen);
});
