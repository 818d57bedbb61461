// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { ExactNumberField } from './ExactNumberField';
import type { FieldState } from './section';

afterEach(cleanup);

const STATE: FieldState = {
  kind: 'number',
  labelId: 'Width',
  id: ['screen'],
  unique: 'width',
  value: 1920,
  mixed: false,
  isBindable: false,
  min: 64,
  max: 8192,
  step: 4,
};

test('a click into the field selects its number, so that the next one replaces it', () => {
  render(<ExactNumberField onMove={() => {}} state={STATE} label="Width" />);
  const field = screen.getByLabelText<HTMLInputElement>('Width');
  field.setSelectionRange(4, 4);
  fireEvent.focus(field);
  expect([field.selectionStart, field.selectionEnd]).toEqual([0, 4]);
});

test('what is empty, fractional, out of range or off the step is marked and not taken, and stays as typed', () => {
  const [onMove, onRelease, onFlaw] = [vi.fn(), vi.fn(), vi.fn()];
  const draw = (max: number) => (
    <ExactNumberField onMove={onMove} onRelease={onRelease} onFlaw={onFlaw} state={{ ...STATE, max }} label="Width" />
  );
  const { rerender } = render(draw(8192));
  const field = screen.getByLabelText<HTMLInputElement>('Width');
  fireEvent.change(field, { target: { value: '1' } });
  expect(screen.queryByRole('alert'), 'the first digit of a number').toBeNull();
  for (const text of ['', '100.5', '60', '9000', '1921', '-64', '1e3']) {
    fireEvent.change(field, { target: { value: text } });
    fireEvent.blur(field);
    expect(screen.queryByRole('alert'), `"${text}"`).not.toBeNull();
    expect(field.value).toBe(text);
  }
  fireEvent.change(field, { target: { value: '9000' } });
  fireEvent.blur(field);
  rerender(draw(10_000));
  expect(screen.queryByRole('alert'), 'a wider range takes nothing by itself').not.toBeNull();
  expect(onMove).not.toHaveBeenCalled();
  expect(onFlaw).toHaveBeenLastCalledWith(true);

  // An input method may type digits of full width.
  for (const text of ['1280', '１０２４']) {
    fireEvent.change(field, { target: { value: text } });
    fireEvent.blur(field);
  }
  expect(screen.queryByRole('alert')).toBeNull();
  expect([onMove.mock.calls, onFlaw.mock.lastCall]).toEqual([[[1280], [1024]], [false]]);
});
