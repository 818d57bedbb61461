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

test('the sources of the next project are not narrowed to a group that was chosen in the one before', async () => {
  const { service } = await startLiveConsole();
  onTestFinished(startInputSources());
  render(<InputSourceWithGroup snList={[A]} search="" />);
  const readPressed = () => screen.getAllByRole('button', { pressed: true }).map(({ textContent }) => textContent);
  const [all] = readPressed();
  const group = document.querySelector('.chip[aria-pressed=false]') ?? expect.unreachable();
  fireEvent.click(group);
  expect(readPressed()).toEqual([group.textContent]);
  for (const status of [DeviceBusinessState.isApplyRestore, DeviceBusinessState.businessFree]) {
    service.cause(A, 'condition', { status });
  }
  await expect.poll(readPressed).toEqual([all]);
});
