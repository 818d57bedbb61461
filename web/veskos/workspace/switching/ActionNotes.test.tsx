// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { expect, onTestFinished, test } from 'vitest';
import { openNote } from '../../scenes/switching/actionNotes';
import { ActionNotes } from './ActionNotes';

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
