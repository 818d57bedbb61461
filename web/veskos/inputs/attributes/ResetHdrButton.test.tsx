import '../../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A } from '../../../../tests/support/showBench';
import { findInterface } from '../../device/timing/connectorLabel';
import { DynamicRangeMode } from '../../foundation/enums/colour';
import { ResetHdrButton } from './ResetHdrButton';

afterEach(cleanup);

test('a reset also lets an input believe its source again, unless the device refuses it', async () => {
  const { send, service, readSent, toasts } = await startLiveConsole();
  const interfaceId = 2;
  const readRange = () => findInterface(A, interfaceId)?.hdrOverrides?.dynamicRange;
  send(A, 'PUT interface/hdr', { list: [{ interfaceId, dynamicRange: DynamicRangeMode.HDR10 }] });
  await expect.poll(readRange).toBe(DynamicRangeMode.HDR10);
  const record = { ...(findInterface(A, interfaceId) ?? expect.unreachable()), sn: A };
  const button = render(<ResetHdrButton record={record} />).getByRole('button');

  const endpoint = 'PUT interface/reset/hdr';
  service.faults.add({ kind: 'refusal', code: 1, endpoint, times: 1 });
  button.click();
  await expect.poll(() => toasts).toHaveLength(1);
  expect(readSent('PUT interface/hdr')).toEqual([]);

  service.faults.add({ kind: 'dropReports', endpoint, times: 1 });
  button.click();
  const believed = [{ list: [{ interfaceId, dynamicRange: DynamicRangeMode.fromInput }] }];
  await expect.poll(() => readSent('PUT interface/hdr')).toMatchObject(believed);
  expect(readRange()).toBe(DynamicRangeMode.fromInput);
});

test('what is set while a slow device resets its values stays', async () => {
  const { send, service, readSent } = await startLiveConsole();
  const interfaceId = 2;
  const readOverrides = () => findInterface(A, interfaceId)?.hdrOverrides;
  const set = (values: object) => send(A, 'PUT interface/hdr', { list: [{ interfaceId, ...values }] });
  set({ dynamicRange: DynamicRangeMode.HDR10, maxCll: 2000 });
  await expect.poll(readOverrides).toMatchObject({ dynamicRange: DynamicRangeMode.HDR10, maxCll: 2000 });
  const record = { ...(findInterface(A, interfaceId) ?? expect.unreachable()), sn: A };

  const endpoint = 'PUT interface/reset/hdr';
  service.faults.add({ kind: 'delay', endpoint, delayMs: 500, times: 1 });
  service.faults.add({ kind: 'dropReports', endpoint, times: 1 });
  render(<ResetHdrButton record={record} />)
    .getByRole('button')
    .click();
  await expect.poll(() => readSent(endpoint)).toHaveLength(1);
  set({ dynamicRange: DynamicRangeMode.HLG });
  await expect.poll(() => readSent('PUT interface/hdr')).toHaveLength(1);
  expect(readOverrides()).toMatchObject({ dynamicRange: DynamicRangeMode.HLG, maxCll: 1000 });
});
