import '../../../../tests/support/drawnInProcess';
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A } from '../../../../tests/support/showBench';
import { findInterface } from '../../device/timing/connectorLabel';
import { OutputDriverSection } from './OutputDriverSections';

vi.mock('../attributes/optSwitch', () => ({ useOptSwitch: () => ({ isDeveloperMode: false }) }));

const HDMI = 103;

afterEach(cleanup);

test('the driver of an output is shown also when the device could not tell it at first', async () => {
  const { service } = await startLiveConsole();
  service.faults.add({ kind: 'disconnect', endpoint: 'GET interface/list-detail', times: 1 });
  const { hdmiOutputDriver: _, ...record } = findInterface(A, HDMI) ?? expect.unreachable();
  const { container } = render(<OutputDriverSection record={{ ...record, sn: A }} />);
  expect(container.textContent).toBe('');
  await expect.poll(() => container.textContent, { timeout: 5000 }).toContain('output.driver.outputMode');
});
