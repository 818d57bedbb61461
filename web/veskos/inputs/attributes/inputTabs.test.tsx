import '../../../../tests/support/drawnInProcess';
import { act, cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A } from '../../../../tests/support/showBench';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { findInterface } from '../../device/timing/connectorLabel';
import { BasicTab } from './BasicTab';
import { EdidTab } from './EdidTab';

afterEach(cleanup);

test('tabs that were opened without the service can be used once that is back', async () => {
  const { wsWorker } = await startLiveConsole();
  const record = { ...(findInterface(A, 2) ?? expect.unreachable()), sn: A };
  const draw = () =>
    render(
      <>
        <BasicTab record={record} />
        <EdidTab record={record} />
      </>,
    ).container;
  const listOpen = (tabs: Element) =>
    [...tabs.querySelectorAll('input:not([type=file]), button')].map(
      (control) => !(control as HTMLButtonElement).disabled,
    );
  const open = listOpen(draw());
  cleanup();

  act(() => wsWorker.emit('CONNECTION_CHANGE', false));
  const tabs = draw();
  expect(listOpen(tabs).filter(Boolean).length).toBeLessThan(open.filter(Boolean).length);
  await act(async () => wsWorker.emit('CONNECTION_CHANGE', true));
  await expect.poll(() => serviceConnectionAtom.get().state).toBe('connected');
  await expect.poll(() => listOpen(tabs)).toEqual(open);
});
