// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { PopupMenu } from './PopupMenu';
import { isKeyTaken } from './useShortcuts';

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

test('no key reaches an area behind its open menu, though a second press on the area has taken the focus back', async () => {
  const isTaken: boolean[] = [];
  render(
    <PopupMenu trigger="contextMenu" items={[{ key: 'delete', label: 'Delete' }]}>
      <button type="button" onKeyDown={({ nativeEvent }) => isTaken.push(isKeyTaken(nativeEvent))}>
        Wall
      </button>
    </PopupMenu>,
  );
  const area = screen.getByText('Wall');
  fireEvent.keyDown(area, { key: 'ArrowDown' });
  fireEvent.contextMenu(area);
  await screen.findByRole('menuitem');
  fireEvent.contextMenu(area);
  act(() => area.focus());
  fireEvent.keyDown(area, { key: 'ArrowDown' });
  expect(isTaken).toEqual([false, true]);
});
