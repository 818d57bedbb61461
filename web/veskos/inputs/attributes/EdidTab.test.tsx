import '../../../../tests/support/drawnInProcess';
import { act, cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A } from '../../../../tests/support/showBench';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { findInterface } from '../../device/timing/connectorLabel';
import { EdidTab } from './EdidTab';

afterEach(cleanup);

test('a tab that was opened without the service can be used once that is back', async () => {
  const { wsWorker } = await startLiveConsole();
  const readState = () => serviceConnectionAtom.get().state;
  act(() => wsWorker.emit('CONNECTION_CHANGE', false));
  await expect.poll(readState).toBe('lost');
  const record = { ...(findInterface(A, 2) ?? expect.unreachable()), sn: A };
  const { container } = render(<EdidTab record={record} />);
  const listOpen = () =>
    [...container.querySelectorAll('input:not([type=file])')].filter((field) => !(field as HTMLInputElement).disabled);
  expect(listOpen()).toEqual([]);

  await act(async () => wsWorker.emit('CONNECTION_CHANGE', true));
  await expect.poll(readState).toBe('connected');
  await expect.poll(listOpen, { timeout: 5000 }).not.toEqual([]);
});
