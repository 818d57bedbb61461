import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A } from '../../../../tests/support/showBench';
import { findInterface } from '../../device/timing/connectorLabel';
import { DynamicRangeMode } from '../../foundation/enums/colour';
import { ResetHdrButton } from './ResetHdrButton';

// The page's requests need the network of the test process, which a whole simulated browser would replace.
vi.hoisted(async () => {
  const { Window } = await import('happy-dom');
  const window = new Window();
  const names = ['document', 'Element', 'HTMLElement', 'SVGElement', 'Node', 'ShadowRoot', 'getComputedStyle'] as const;
  Object.assign(globalThis, Object.fromEntries(names.map((name) => [name, window[name]])), { window });
});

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
