import '../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A } from '../../../../tests/support/showBench';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { startInputSources } from '../../inputs/sources/inputSourceStore';
import { InputSourceWithGroup } from './InputSourceWithGroup';

// Pictures need a real browser.
vi.mock('../../inputs/live/SourcePicture', () => ({ SourcePicture: () => null }));

afterEach(cleanup);

test('a chosen group stays while another tab is open, but does not narrow the sources of the next project', async () => {
  const { service } = await startLiveConsole();
  onTestFinished(startInputSources());
  const openTab = () => render(<InputSourceWithGroup snList={[A]} search="" />);
  const { unmount } = openTab();
  const readPressed = () => screen.getAllByRole('button', { pressed: true }).map(({ textContent }) => textContent);
  const [all] = readPressed();
  const group = document.querySelector('.chip[aria-pressed=false]') ?? expect.unreachable();
  fireEvent.click(group);
  unmount();
  openTab();
  expect(readPressed()).toEqual([group.textContent]);
  for (const status of [DeviceBusinessState.isApplyRestore, DeviceBusinessState.businessFree]) {
    service.cause(A, 'condition', { status });
  }
  await expect.poll(readPressed).toEqual([all]);
});
