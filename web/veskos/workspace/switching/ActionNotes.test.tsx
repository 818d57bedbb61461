// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { expect, onTestFinished, test } from 'vitest';
import { toastStore } from '../../../kit/toast/toast';
import { failedReply } from '../../api/client/serviceReply';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { forgetOutcomes, openNote } from '../../scenes/switching/actionNotes';
import { reportAction } from '../../scenes/switching/tellOperator';
import { ActionNotes } from './ActionNotes';

type Report = ReturnType<typeof reportAction>;

test.each<[string, (report: Report) => unknown]>([
  ['is refused at once', ({ isBarred }) => isBarred(() => 'T-Bar in progress')],
  ['comes too late', ({ isStopped }) => isStopped('T-Bar in progress')],
  ['is refused by its device', ({ refuse }) => refuse(failedReply('busy'), 'T-Bar in progress')],
])('why a key %s is told once: beside the keys, or in a message where they are out of view', (_, fail) => {
  onTestFinished(cleanup);
  onTestFinished(() => forgetOutcomes());
  onTestFinished(() => toastStore.setState({}, true));
  const press = () => fail(reportAction('cut', [{ name: 'Main' } as ScreenRecord]));
  const { unmount } = render(<ActionNotes />);
  act(() => void press());
  expect([screen.getByRole('alert').textContent, toastStore.getState()]).toEqual([
    expect.stringContaining('T-Bar in progress'),
    {},
  ]);
  unmount();
  press();
  expect(toastStore.getState().newest?.text).toBe('T-Bar in progress');
});

test('a note that is closed uncovers the one behind it', () => {
  onTestFinished(cleanup);
  openNote('freeze', 'Main').note('unconfirmed', { reason: 'no answer' });
  openNote('black', 'Foyer').note('failed', { reason: 'offline' });
  render(<ActionNotes />);
  for (const reason of ['offline', 'no answer']) {
    expect(screen.getByRole('alert').textContent).toContain(reason);
    fireEvent.click(screen.getByRole('button'));
  }
  expect(screen.queryByRole('alert')).toBeNull();
});
