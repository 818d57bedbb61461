import { expect, onTestFinished, test, vi } from 'vitest';
import { startLiveReports } from '../../../../tests/support/liveReports';
import { A } from '../../../../tests/support/showBench';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { deviceManager } from '../core/DeviceManager';
import { holdRereadsWhile, isDrawnAhead } from '../reread/drawnAhead';
import { readAgain } from './readReport';

vi.mock('../../foundation/logging/logger');

test('what the page is ahead with is not read away', async () => {
  await startLiveReports();
  const reload = vi.spyOn(deviceManager, 'reloadSections');
  let isAhead = true;
  onTestFinished(holdRereadsWhile((sn) => sn === A && isAhead));
  for (const _ of [1, 2, 3]) readAgain(A, Key.layerList);
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect([isDrawnAhead(A), reload.mock.calls]).toEqual([true, []]);
  isAhead = false;
  await expect.poll(() => reload.mock.calls).toEqual([[A, [Key.layerList], 'background']]);
});
