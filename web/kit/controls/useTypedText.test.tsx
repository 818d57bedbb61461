// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { toast } from '../toast/toast';
import { InputByte, KitInput } from './textInputs';
import { useTypedText } from './useTypedText';

afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

const FIELDS = [
  ['a plain field', KitInput],
  ['a field with a limit', InputByte],
] as const;

function show(Input: (typeof FIELDS)[number][1]) {
  const take = vi.fn<(text: string) => 'wrong' | undefined>();
  const warn = vi.spyOn(toast, 'warning').mockReturnValue();
  function Name({ isDisabled = false }) {
    const { field } = useTypedText({ value: 'Old', isDisabled, take });
    return <Input {...field} />;
  }
  const { rerender, unmount } = render(<Name />);
  const input = screen.getByRole<HTMLInputElement>('textbox');
  function type(value: string): void {
    act(() => input.focus());
    fireEvent.change(input, { target: { value } });
  }
  return {
    input,
    type,
    take,
    warn,
    unmount,
    disable: (isDisabled: boolean) => rerender(<Name isDisabled={isDisabled} />),
  };
}

test.each(FIELDS)(
  '%s keeps what is typed while it is disabled, and takes it only if it is left afterwards',
  (_, Input) => {
    const { input, type, take, warn, unmount, disable } = show(Input);
    type('New');
    disable(true);
    // The next key is meant for the field, and must not reach the page behind it.
    expect([input.value, document.activeElement, input.disabled]).toEqual(['New', input, false]);
    act(() => input.blur());
    expect([input.value, input.disabled, take.mock.calls]).toEqual(['Old', true, []]);
    disable(false);
    type('Newer');
    disable(true);
    disable(false);
    act(() => input.blur());
    unmount();
    expect([take.mock.calls, warn.mock.calls]).toEqual([[['Newer']], [['Not applied: New']]]);
  },
);

test.each(FIELDS)('%s hands its text over once with Enter, and not after Escape or a mere visit', (_, Input) => {
  const { input, type, take, warn, unmount } = show(Input);
  type('Wrong');
  fireEvent.keyDown(input, { key: 'Escape' });
  expect(input.value).toBe('Old');
  act(() => input.blur());
  type('Old ');
  act(() => input.blur());
  expect(take).not.toHaveBeenCalled();
  type('New ');
  fireEvent.keyDown(input, { key: 'Enter' });
  unmount();
  expect([take.mock.calls, warn.mock.calls]).toEqual([[['New']], []]);
});

test.each(FIELDS)('%s keeps the focus when Enter is refused, so that Escape can give the text up', async (_, Input) => {
  const { input, type, take } = show(Input);
  take.mockReturnValue('wrong');
  type('New');
  fireEvent.keyDown(input, { key: 'Enter' });
  await expect.poll(() => document.activeElement).toBe(input);
  fireEvent.keyDown(input, { key: 'Escape' });
  expect(input.value).toBe('Old');
});
