// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { InlineName } from './InlineName';

afterEach(cleanup);

test('Enter renames once, and no second name can be typed before the answer', async () => {
  const onRename = vi.fn(async () => undefined);
  render(<InlineName name="Old" label="Name" onRename={onRename} />);
  fireEvent.doubleClick(screen.getByText('Old'));
  const field = screen.getByLabelText<HTMLInputElement>('Name');
  act(() => field.focus());
  fireEvent.change(field, { target: { value: 'New' } });
  fireEvent.keyDown(field, { key: 'Enter' });
  expect(field.readOnly).toBe(true);
  await act(async () => undefined);
  expect(onRename.mock.calls).toEqual([['New']]);
  expect(screen.queryByLabelText('Name')).toBeNull();
});

test('Escape gives a new name up, but not while an input method uses the key', () => {
  render(<InlineName name="Old" label="Name" onRename={async () => undefined} />);
  fireEvent.doubleClick(screen.getByText('Old'));
  fireEvent.keyDown(screen.getByLabelText('Name'), { key: 'Escape', isComposing: true });
  fireEvent.keyDown(screen.getByLabelText('Name'), { key: 'Escape' });
  expect(screen.queryByLabelText('Name')).toBeNull();
});
