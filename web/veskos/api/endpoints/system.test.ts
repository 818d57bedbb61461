/*
 * Checks which device a system setting reaches and which sequence number a change carries. The
 * tests look at the state of the simulated service, not only at replies.
 */
import { expect, test, vi } from 'vitest';
import { connectPage } from '../../../../tests/support/connectedPage';
import { A, B } from '../../../../tests/support/showBench';
import { tagSequence } from '../../foundation/ids/tagSequence';
import {
  getSystemCtrlPresetSwitchEffect,
  putSystemAuxiliaryAssessMosaicSource,
  putSystemCtrlDynamicRangConversion,
  putSystemCtrlPresetSwitchEffect,
  putSystemCtrlSourceBackup,
} from './system';

test('a setting reaches the device that is named, else the current one', async () => {
  const { service, target } = await connectPage();
  // B is named here, while the two changes after it name no device and so go to A, the current
  // one.
  await putSystemCtrlSourceBackup({ enable: 1, backup: [] }, target(B));
  await putSystemCtrlDynamicRangConversion({ dynamicRangConversion: { enable: 1 } });
  await putSystemCtrlPresetSwitchEffect({ type: 1, time: 1200, seq: 7 }, 7);

  // A backup setting still at 0 on A proves that the first change did not land there as well.
  expect(service.state.devices[A]).toMatchObject({
    sourceBackup: { enable: 0 },
    baseInfo: { dynamicRangConversion: { enable: 1 } },
  });
  expect(service.state.devices[B]?.sourceBackup.enable).toBe(1);
  expect((await getSystemCtrlPresetSwitchEffect(target(A))).data).toEqual({ type: 1, time: 1200 });
  // B keeps its time of 500, so the 1200 went to A alone.
  expect((await getSystemCtrlPresetSwitchEffect(target(B))).data).toEqual({ type: 1, time: 500 });
});

test('a change without a number gets the next one', async () => {
  const carryOut = vi.spyOn((await connectPage()).service, 'carryOut');
  await putSystemAuxiliaryAssessMosaicSource({ mosaicId: 1, name: 'Wide', sources: [] });
  // The newest number is read after the change was sent, so it is the one drawn for it.
  expect(carryOut.mock.calls.map(([command]) => command)).toMatchObject([
    { headers: { seq: String(tagSequence.newest()) } },
  ]);
});
