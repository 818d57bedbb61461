// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import type { ReactElement } from 'react';
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { InputIp } from './ipInput';
import { KitInputNumber } from './numberInput';
import { InputByte, PanelInputByte } from './textInputs';

/**
 * Gives the first input of the control, already focused, since the keypad link listens only
 * between focus and blur. `expect.unreachable` throws, which also rules out null for the type.
 */
function showFocused(control: ReactElement): HTMLInputElement {
  const field = render(control).container.querySelector('input') ?? expect.unreachable();
  act(() => field.focus());
  return field;
}

/**
 * Stands in for the on-screen keypad, which sends the whole new text and not single keys. Without
 * `caret` the positions are undefined, and `typeIntoField` puts the caret at 0.
 */
function sendEdit(field: HTMLElement, value: string, caret?: number) {
  const data = { value, selectionStart: caret, selectionEnd: caret };
  fireEvent(field, Object.assign(new Event('inputchange'), { data }));
}

// Each edit that the keypad link handles is logged. The spy keeps the output quiet and records the
// calls for the password test at the end.
beforeEach(() => void vi.spyOn(console, 'info').mockImplementation(() => {}));
afterEach(cleanup);

it('applies an edit once however often the field had the focus, and none after the blur', () => {
  const onChange = vi.fn();
  const field = showFocused(<InputByte onChange={({ target }) => onChange(target.value)} />);
  // Listeners that piled up over these rounds would show below as more than one report of 'abc'.
  for (let round = 0; round < 10; round++) {
    act(() => field.blur());
    act(() => field.focus());
  }
  // Forgets whatever the rounds reported, so that only the edit counts.
  onChange.mockClear();
  sendEdit(field, 'abc', 2);
  expect([onChange.mock.calls, field.selectionStart]).toEqual([[['abc']], 2]);
  act(() => field.blur());
  sendEdit(field, 'late');
  expect(field.value).toBe('abc');
});

// Each row has the control, the text sent and the text that must remain. A plain number loses the
// x of '5x', a read-only one ignores the 6, and an expression keeps its '5*3'.
it.each([
  ['a number', <KitInputNumber key="" value={5} />, '5x', '5'],
  ['a read-only number', <KitInputNumber key="" value={5} readonly />, '6', '5'],
  ['an expression', <KitInputNumber key="" value={5} isExpression />, '5*3', '5*3'],
  ['a text', <InputByte key="" maxLength={3} />, 'ab中', 'ab'],
  ['a name', <PanelInputByte key="" maxLength={3} useCharLengthLimit />, '一二三四', '一二三'],
])('passes an edit of %s through the rules for typing', (_, control, sent, shown) => {
  const field = showFocused(control);
  sendEdit(field, sent);
  expect(field.value).toBe(shown);
});

// The controls are given as functions of `disabled`, so that `rerender` changes the same mounted
// control and its state survives.
it.each([
  ['a text', (disabled: boolean) => <InputByte value="Hall" disabled={disabled} />, 'Ha'],
  ['an address', (disabled: boolean) => <InputIp value="10.0.0.1" disabled={disabled} />, '12'],
])('drops what was typed into %s that is disabled before it is left', (_, draw, typed) => {
  const { container, rerender } = render(draw(false));
  const field = container.querySelector('input') ?? expect.unreachable();
  const before = field.value;
  act(() => field.focus());
  fireEvent.change(field, { target: { value: typed } });
  expect(field.value).toBe(typed);
  // No blur is fired here. Disabling alone must bring the old text back: the address detaches the
  // keypad and splits `value` again, so its first field goes from 12 to 10.
  rerender(draw(true));
  expect(field.value).toBe(before);
  // Enabling the field does not link the keypad again. That takes a new focus, so the 9 must
  // change nothing.
  rerender(draw(false));
  sendEdit(field, '9');
  expect(field.value).toBe(before);
});

it.each([
  ['a number', (disabled: boolean) => <KitInputNumber value={5} disabled={disabled} />, '7'],
  ['an expression', (disabled: boolean) => <KitInputNumber value={5} isExpression disabled={disabled} />, '7*2'],
])('keeps %s that is typed while the field is disabled, and drops it when the field is left then', (_, draw, typed) => {
  const { container, rerender } = render(draw(false));
  const field = container.querySelector('input') ?? expect.unreachable();
  act(() => field.focus());
  fireEvent.change(field, { target: { value: typed } });
  rerender(draw(true));
  // Unlike the fields in the test above, a number field stays enabled in the DOM until it is left,
  // so `disabled` is still false after the prop has become true.
  expect([field.value, field.disabled]).toEqual([typed, false]);
  act(() => field.blur());
  expect([field.value, field.disabled]).toEqual(['5', true]);
});

it('commits at the Enter of the keypad', () => {
  const onComplete = vi.fn();
  const field = showFocused(<KitInputNumber isExpression onComplete={onComplete} />);
  sendEdit(field, '5*3');
  fireEvent(field, new Event('enter'));
  // The one call carries the computed number 15, not the text '5*3'.
  expect(onComplete.mock.calls).toEqual([[15]]);
});

it('announces every focus, and the blur of text fields only', () => {
  const announced: unknown[] = [];
  const listen = (event: Event) => announced.push(Reflect.get(event, 'isFocus'));
  document.addEventListener('InputFocus', listen);
  // The document outlives the test, so the listener has to be removed even when an expectation
  // fails.
  onTestFinished(() => document.removeEventListener('InputFocus', listen));
  showFocused(<KitInputNumber />);
  const text = showFocused(<InputByte />);
  act(() => text.blur());
  // Focusing the text field also blurs the number field, which is not announced. That leaves two
  // focuses and the one blur of the text field.
  expect(announced).toEqual([true, true, false]);
});

it('logs what the keypad sends, but never a password, not even one that is being shown', () => {
  sendEdit(showFocused(<InputByte />), 'wall');
  const password = showFocused(<InputByte type="password" />);
  sendEdit(password, '4711');
  // The button shows the password and turns the input into a text field, so its type no longer
  // tells that the content is secret.
  fireEvent.click(screen.getByRole('button'));
  sendEdit(password, '47110');

  // Proves that the password was really shown and the second edit applied. Otherwise the check of
  // the log could pass for nothing.
  expect([password.type, password.value]).toEqual(['text', '47110']);
  const logged = JSON.stringify(vi.mocked(console.info).mock.calls);
  expect(logged).toContain('wall');
  // 4711 is also the start of 47110, so this covers the edits before and after the click.
  expect(logged).not.toContain('4711');
});
