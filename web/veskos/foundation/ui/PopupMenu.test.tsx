// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { PopupMenu } from './PopupMenu';

afterEach(cleanup);

test('the button of a menu has the focus again after a choice by key', async () => {
  render(
    <PopupMenu items={[{ key: 'light', label: 'Light' }]}>
      <button type="button">Theme</button>
    </PopupMenu>,
  );
  const button = screen.getByText('Theme');
  button.focus();
  fireEvent.click(button);
  const entry = await screen.findByRole('menuitem');
  act(() => entry.focus());
  fireEvent.keyDown(entry, { key: 'Enter', keyCode: 13, which: 13 });
  expect(document.activeElement).toBe(button);
});
