// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { expect, onTestFinished, test } from 'vitest';
import { toastStore } from '../../../kit/toast/toast';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { forgetOutcomes, openNote } from '../../scenes/switching/actionNotes';
import { reportAction } from '../../scenes/switching/tellOperator';
import { ActionNotes } from './ActionNotes';

test('why a key is refused is told once: beside the keys, or in a message where they are out of view', () => {
  onTestFinished(cleanup);
  onTestFinished(() => forgetOutcomes());
  const press = () => reportAction('cut', [{ name: 'Main' } as ScreenRecord]).isBarred(() => 'T-Bar in progress');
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
