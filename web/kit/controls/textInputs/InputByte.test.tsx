// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { createRef } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { KitComponentConfigContext } from '../../config/componentConfig';
import {
  InputByte,
  type InputByteHandle,
  type InputByteProps,
  KitInput,
  PanelInputByte,
  type PanelInputByteProps,
} from '.';

/**
 * Joins the properties of both fields, so that one table can hold cases for either.
 */
type Props = InputByteProps & PanelInputByteProps;

const field = () => screen.getByRole<HTMLInputElement>('textbox');
const type = (value: string) => fireEvent.change(field(), { target: { value } });

/** Types the text, if there is one, presses Enter and gives what was reported from then on. */
function enter(Field: typeof InputByte, props: Props, text?: string): string[] {
  const reports: string[] = [];
  render(
    <Field
      {...props}
      onChange={({ target }) => reports.push(`change "${target.value}"`)}
      onBlur={({ target }) => reports.push(`blur "${target.value}"`)}
      inputBlur={() => reports.push('left')}
      onDefinePressEnter={(entered) => reports.push(`enter "${entered}"`)}
    />,
  );
  // The field needs the real focus first, because an element without it fires no blur event when
  // it is left.
  act(() => field().focus());
  if (text !== undefined) type(text);
  // Typing has already reported changes. They are dropped, so that only what Enter sets off is
  // compared.
  reports.length = 0;
  fireEvent.keyDown(field(), { key: 'Enter' });
  return reports;
}

afterEach(cleanup);

// Each row has a name, the field, its properties, the typed text and the expected reports in their
// order. The cleaned text goes out by change and blur before `onDefinePressEnter` gets it.
// `InputByte` reports a blank text, while `PanelInputByte` goes back to "old" without reporting a
// change, and `enableEmptyBlur` adds only the `inputBlur` call. An untouched mixed field reports
// no text, so that its differing values are not overwritten.
it.each<[string, typeof InputByte, Props, string | undefined, string]>([
  ['trims', InputByte, {}, ' a ', 'change "a", blur "a", left, enter "a"'],
  ['keeps spaces on request', InputByte, { isTrim: false }, ' a', 'change " a", blur " a", left, enter " a"'],
  ['reports a blank text', InputByte, { value: 'old' }, ' ', 'change "", blur "", left, enter ""'],
  ['restores a blank name', PanelInputByte, { value: 'old' }, ' ', 'enter "old"'],
  ['tells of a blank name', PanelInputByte, { value: 'old', enableEmptyBlur: true }, '', 'left, enter "old"'],
  ['reports no text while mixed', InputByte, { value: 'old', mixed: true }, undefined, 'left'],
  ['reports a text typed while mixed', PanelInputByte, { mixed: true }, 'a', 'change "a", blur "a", left, enter "a"'],
  ['goes on with several lines', InputByte, { type: 'textArea', supportMultiline: true }, 'a', ''],
])('%s at Enter', (_, Field, props, text, reports) => {
  expect(enter(Field, props, text).join(', ')).toBe(reports);
});

it.each([
  ['InputByte', (onEnter: () => void) => <InputByte onDefinePressEnter={onEnter} />],
  ['KitInput', (onEnter: () => void) => <KitInput onPressEnter={onEnter} />],
])('an %s is not confirmed by the Enter key that has opened its dialog', (_, draw) => {
  const onEnter = vi.fn();
  render(draw(onEnter));
  // A held key sends further key-downs with `repeat` set. Only a new press, after the key was let
  // go, may confirm.
  fireEvent.keyDown(field(), { key: 'Enter', repeat: true });
  expect(onEnter).not.toHaveBeenCalled();
  fireEvent.keyUp(field(), { key: 'Enter' });
  fireEvent.keyDown(field(), { key: 'Enter' });
  expect(onEnter).toHaveBeenCalledOnce();
});

it('shows the error of a required field from a blank blur until the next text', () => {
  enter(InputByte, { value: 'old', required: true, errorTips: 'Needs a name.' }, '');
  // White space alone is still blank, so the error has to stay. The "a" typed next removes it.
  type(' ');
  expect(screen.getByRole('alert').textContent).toBe('Needs a name.');
  type(' a');
  expect(screen.queryByRole('alert')).toBeNull();
});

// The mode comes from the context here, as the field has no `lengthCalcMode` of its own. Counted
// by number, three characters fit in the limit of 3. Counted in bytes they take two each, and only
// one would fit.
it('counts as the region says, and lets its owner put a text back', () => {
  const handle = createRef<InputByteHandle>();
  render(
    <KitComponentConfigContext value={{ inputByte: { lengthCalcMode: 'number' } }}>
      <InputByte maxLength={3} parentRef={handle} />
    </KitComponentConfigContext>,
  );
  type('一二三四');
  expect(handle.current?.getInputInfo()).toBe('一二三');
  // `revert` changes the shown text without a new `value` from the owner. `focus` then selects all
  // of it, from 0 to 3.
  act(() => handle.current?.revert('old'));
  act(() => handle.current?.focus());
  expect([field().value, field().selectionStart, field().selectionEnd]).toEqual(['old', 0, 3]);
});
