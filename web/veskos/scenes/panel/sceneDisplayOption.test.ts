import { expect, test } from 'vitest';
import { startLiveSwitching } from '../../../../tests/support/liveSwitching';
import { A, B } from '../../../../tests/support/showBench';
import { DeviceWorkMode } from '../../foundation/enums/device';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';
import { getSceneDisplayOption } from './sceneDisplayOption';

test('the options of a preset list follow what its devices are', async () => {
  await startLiveSwitching();
  const read = (sn: string) => readDeviceBaseInfo(sn) as DeviceRecord;
  const [left, right, sender] = [read(A), read(B), read('SIM25116A')];
  const splicing = (device: DeviceRecord) => ({ ...device, mode: { workMode: DeviceWorkMode.splicer } });
  const lists = [[left, right], [splicing(left), right], [splicing(left), splicing(right)], [sender], []];
  expect(lists.map(getSceneDisplayOption)).toEqual([
    'switchOptions',
    'switchOptions',
    'executeKeyframes',
    'effects',
    'none',
  ]);
});
