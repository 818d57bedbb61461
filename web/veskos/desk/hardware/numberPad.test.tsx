// @vitest-environment happy-dom
import { act, fireEvent, render } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { InputIp } from '../../../kit/controls/ipInput';
import { KitInputNumber } from '../../../kit/controls/numberInput';
import { NumPadKeyCode as Key } from '../../foundation/enums/commands';
import { typeWithNumberPad } from './numberPad';

beforeEach(() => void vi.spyOn(console, 'info').mockImplementation(() => {}));

test('the number pad types where the caret is, and its Enter commits', () => {
  const onComplete = vi.fn();
  const field = render(<KitInputNumber value={125} onComplete={onComplete} />).container.querySelector('input');
  if (!field) expect.unreachable();
  act(() => field.focus());
  field.setSelectionRange(1, 2);
  for (const key of [Key.num9, Key.num0, Key.back, Key.pageUp]) act(() => typeWithNumberPad(key));
  expect([field.value, field.selectionStart]).toEqual(['195', 2]);
  act(() => typeWithNumberPad(Key.enter));
  expect(onComplete.mock.calls).toEqual([[195]]);

  act(() => typeWithNumberPad(Key.num7));
  expect(field.value).toBe('195');
});

test('a field that lost the focus to the window of the desk is typed into from there', () => {
  const onComplete = vi.fn();
  const field = render(<KitInputNumber value={125} onComplete={onComplete} />).container.querySelector('input');
  if (!field) expect.unreachable();
  act(() => field.focus());
  vi.spyOn(document, 'hasFocus').mockReturnValue(false);
  fireEvent.focusOut(field);
  onComplete.mockClear();
  for (const key of [Key.num4, Key.num2]) act(() => typeWithNumberPad(key));
  expect(field.value).toBe('42');

  // Plays a window without the focus, in which the browser tells a field nothing.
  vi.spyOn(field, 'blur').mockImplementation(
    () => void vi.spyOn(document, 'activeElement', 'get').mockReturnValue(document.body),
  );
  act(() => typeWithNumberPad(Key.enter));
  expect(onComplete.mock.calls).toEqual([[42]]);
});

test('the number pad types an address, and deletes back into the part before', () => {
  const onChange = vi.fn();
  const { container } = render(<InputIp value="10.123.0.1" onChange={onChange} />);
  const [first, second] = container.querySelectorAll('input');
  if (!first || !second) expect.unreachable();
  act(() => second.focus());
  second.setSelectionRange(2, 2);
  act(() => typeWithNumberPad(Key.back));
  expect([second.value, second.selectionStart]).toEqual(['13', 1]);
  second.setSelectionRange(0, 0);
  act(() => typeWithNumberPad(Key.back));
  expect([first.value, document.activeElement]).toEqual(['1', first]);
  for (const key of [Key.num7, Key.point, Key.num9]) act(() => typeWithNumberPad(key));
  expect(onChange).toHaveBeenLastCalledWith('17.9.0.1');
});
