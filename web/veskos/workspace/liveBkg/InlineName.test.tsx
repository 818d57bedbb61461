// @vitest-environment happy-dom
import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { InlineName } from './InlineName';

test('Enter renames once', async () => {
  const onRename = vi.fn(async () => undefined);
  render(<InlineName name="Old" label="Name" onRename={onRename} />);
  fireEvent.doubleClick(screen.getByText('Old'));
  const field = screen.getByLabelText('Name');
  act(() => field.focus());
  fireEvent.change(field, { target: { value: 'New' } });
  fireEvent.keyDown(field, { key: 'Enter' });
  await act(async () => undefined);
  expect(onRename.mock.calls).toEqual([['New']]);
  expect(screen.queryByLabelText('Name')).toBeNull();
});
