import { expect, test } from 'vitest';
import { startLivePage } from '../../../../tests/support/livePage';
import { A } from '../../../../tests/support/showBench';
import { deviceManager } from '../../device/core/DeviceManager';
import { SwitchEffectType } from '../../foundation/enums/presets';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { getPresetSwitchEffect, updateSwitchEffect } from './presetEffect';

test("a device's preset effect is set, and a refused one is taken back", async () => {
  const { service } = await startLivePage();
  const readShown = () => deviceManager.getDeviceStoreByKey(A, DeviceStoreKey.sceneEffectInfo);
  const slow = { type: SwitchEffectType.FADE, time: 2300 };
  await updateSwitchEffect(A, slow);
  await getPresetSwitchEffect(A);
  expect(readShown()).toEqual(slow);

  service.faults.add({ kind: 'refusal', endpoint: 'PUT system/ctrl/preset-switch-effect', code: 8210 });
  await updateSwitchEffect(A, { ...slow, time: 100 });
  expect(readShown()).toEqual(slow);
});
