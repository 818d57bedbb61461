// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { configureKit } from '../../config/kitSettings';
import { NumberStepper } from '../numberStepper';
import { KitInputNumber, type KitInputNumberProps } from '.';

const CALLBACKS = ['onChange', 'onComplete', 'onStep', 'onBlur', 'onPressEnter', 'onPressEqual', 'onContextAfter'];

/**
 * Draws a field that writes every callback into one list as "name value", so a test can check the
 * order across callbacks as well as the values.
 */
function show(props: KitInputNumberProps, Field = KitInputNumber) {
  const reports: string[] = [];
  const callbacks = Object.fromEntries(
    CALLBACKS.map((name) => [name, (value: unknown) => reports.push(`${name} ${value}`)]),
  );
  const { rerender } = render(<Field {...props} {...callbacks} />);
  const field = screen.getByRole<HTMLInputElement>('spinbutton');
  return {
    field,
    reports,
    completed: () => reports.filter((report) => report.startsWith('onComplete')).map((report) => report.split(' ')[1]),
    // Starts from the first properties each time and not from the last update, so a change that
    // should last has to be given again.
    update: (changed: KitInputNumberProps) => rerender(<Field {...props} {...changed} {...callbacks} />),
    // Replaces the whole text in a single change, as if it had been pasted. It does not send one
    // event per digit.
    type(value: string) {
      act(() => field.focus());
      fireEvent.change(field, { target: { value } });
    },
    // Sends both halves of a key press, because Enter counts only if it also went down in this
    // field.
    press(key: string) {
      fireEvent.keyDown(field, { key, code: key });
      fireEvent.keyUp(field, { key, code: key });
    },
    leave: () => act(() => field.blur()),
  };
}

/**
 * Follows the order in the page. With the arrows, 0 steps up and 1 steps down; with side buttons
 * it is the other way round.
 */
const stepButton = (index: number) => screen.getAllByRole('button')[index] ?? expect.unreachable();
const wait = (ms: number) => act(() => vi.advanceTimersByTime(ms));

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  cleanup();
  vi.useRealTimers();
  // The last test sets the platform to the console. Unmounting does not undo that, so it is put
  // back here.
  configureKit({ platform: 'pc' });
});

describe('committing', () => {
  it('keeps a field empty that was emptied just before it is entered', () => {
    const { field } = show({ value: 1, precision: 1 });
    // Written straight to the element, so no event tells the component about it before the focus
    // arrives.
    field.value = '';
    act(() => field.focus());
    expect(field.value).toBe('');
  });

  it('reports in order at Enter: the typed number, the commit, then the key', () => {
    const { type, press, reports, field } = show({ value: 20, min: 10 });
    type('5');
    press('Enter');
    // The commit lifts 5 to the minimum of 10, and the first three reports after the typing carry
    // 10. The last two still carry the 5 that was typed.
    expect(reports.join(', ')).toBe(
      'onChange 5, onChange 10, onComplete 10, onBlur 10, onContextAfter 5, onPressEnter 5',
    );
    expect(field.value).toBe('10');
  });

  it.each([20, undefined])(
    'gives up with Escape what was typed over %s, also where the owner hears of each digit',
    (value) => {
      const { type, press, leave, field, completed, update } = show({ value, mixed: value === undefined });
      const before = field.value;
      type('55');
      // Plays an owner that stores each digit: it hands 55 back while the field is still being
      // typed in, and after Escape it returns to the old value.
      update({ value: 55, mixed: false });
      press('Escape');
      update({ value, mixed: value === undefined });
      leave();
      expect([field.value, completed()]).toEqual([before, value === undefined ? [] : ['20']]);
    },
  );

  it('works an expression out at the equals key and keeps the focus', () => {
    const { type, press, reports, field } = show({ value: 1, isExpression: true, precision: 1 });
    type('12*3+4');
    press('=');
    // 12 * 3 + 4 is 40, shown as "40.0" because of the precision. There is no `onComplete` yet,
    // since the equals key works the sum out but does not commit it.
    expect([field.value, reports, document.activeElement]).toEqual(['40.0', ['onChange 40', 'onPressEqual 40'], field]);
  });

  it.each(['5', '20+5'])('gives up at Escape what was typed: %s', (typed) => {
    const { type, press, leave, completed, field } = show({ value: 20, isExpression: true });
    type(typed);
    press('Escape');
    expect(field.value).toBe('20');
    leave();
    expect(completed()).toEqual(['20']);
  });

  it('goes on at Escape from what others have made of the value meanwhile', () => {
    const completed: unknown[] = [];
    const draw = (value: number) => <KitInputNumber value={value} onComplete={(next) => completed.push(next)} />;
    const { rerender } = render(draw(20));
    const field = screen.getByRole<HTMLInputElement>('spinbutton');
    act(() => field.focus());
    // The typed 5 replaces 20, then the owner moves on to 300. Escape has to land on 300, so the
    // arrow gives 301 and not 21.
    fireEvent.change(field, { target: { value: '5' } });
    rerender(draw(300));
    fireEvent.keyDown(field, { key: 'Escape', code: 'Escape' });
    fireEvent.keyDown(field, { key: 'ArrowUp', code: 'ArrowUp' });
    expect(completed).toEqual([301]);
  });

  it('tells an owner that hears of each digit what Escape has brought back', () => {
    function Owner() {
      const [value, setValue] = useState<number>(20);
      // The field is drawn from this state, which is 55 after the typing. Unless Escape reports 20
      // through `onChange`, the field would show 55 again after it is left.
      return <KitInputNumber value={value} onChange={(next) => setValue(Number(next))} />;
    }
    render(<Owner />);
    const field = screen.getByRole<HTMLInputElement>('spinbutton');
    act(() => field.focus());
    fireEvent.change(field, { target: { value: '55' } });
    fireEvent.keyDown(field, { key: 'Escape', code: 'Escape' });
    act(() => field.blur());
    expect(field.value).toBe('20');
  });

  it('ignores the release of an Enter that went down elsewhere', () => {
    const { field, reports } = show({ value: 1 });
    act(() => field.focus());
    fireEvent.keyUp(field, { key: 'Enter', code: 'Enter' });
    expect(reports).toEqual([]);
  });

  // A visit without typing must not change the value: 33.3 is shown as "33" but handed back whole,
  // and 5 is not lifted to the minimum of 10.
  it.each([
    ['rounded', { value: 33.3 }, '33'],
    ['beyond the range', { value: 5, min: 10 }, '5'],
  ])('hands back a value that is %s when the field was only visited', (_, props, shown) => {
    const { field, leave, completed } = show(props);
    act(() => field.focus());
    leave();
    expect([field.value, completed()]).toEqual([shown, [String(props.value)]]);
  });

  it('hands back what has become of a step, and not the rounded text of that', () => {
    const { field, press, update, leave, completed } = show({ value: 1, precision: 1 });
    act(() => field.focus());
    press('ArrowUp');
    // The owner turns the step's 1.1 into 1.08. At one decimal that still reads "1.1", yet leaving
    // the field must report 1.08.
    update({ value: 1.08 });
    leave();
    expect([field.value, completed()]).toEqual(['1.1', ['1.1', '1.08']]);
  });

  it('commits what was typed, although the value changes between two digits, and follows the value after that', () => {
    const { field, type, update, leave, completed } = show({ value: 55, max: 100 });
    type('8');
    update({ value: 56 });
    // Builds on the text that the field shows now. Had the update to 56 replaced the typed 8, this
    // would give "560" and not "80".
    type(`${field.value}0`);
    leave();
    expect([field.value, completed()]).toEqual(['80', ['80']]);
    update({ value: 57 });
    expect(field.value).toBe('57');
  });

  it('marks a value beyond its range, but no number that is still being typed', () => {
    const { field, type } = show({ value: 5, min: 64 });
    const isMarked = () => field.closest('.fenn-base-input-number-out-of-range') !== null;
    expect(isMarked()).toBe(true);
    // 1 is also below 64, but it could be the start of 100, so the mark waits until the typing is
    // over.
    type('1');
    expect(isMarked()).toBe(false);
  });

  it('keeps quiet while typing with useBlur', () => {
    const { type, reports } = show({ value: 1, useBlur: true });
    type('7');
    expect(reports).toEqual([]);
  });

  it.each(['Enter', 'Tab'])('leaves a field that was cleared with %s empty until it is given a value', (key) => {
    const { type, press, leave, reports, field, update } = show({ value: 4, allowClear: true }, NumberStepper);
    type('');
    press(key);
    leave();
    // Clearing reports an empty change, and the key and the leaving together give a single
    // `onBlur`. No `onComplete` follows, as there is no number to commit.
    expect([field.value, reports]).toEqual(['', ['onChange ', 'onBlur undefined']]);
    update({ value: 9 });
    expect(field.value).toBe('9');
  });

  it('is mixed again when a number was not taken, and a visit does not commit that', () => {
    const { field, type, leave, completed } = show({ value: 4, mixed: true });
    type('9');
    leave();
    act(() => field.focus());
    leave();
    // The owner never took the 9, so the field falls back to "Mixed", and the second visit adds no
    // further commit.
    expect([field.value, completed()]).toEqual(['Mixed', ['9']]);
  });

  // Steps, Enter and clearing all stay silent, since there is no single number to start from. Even
  // a new value stays hidden until `mixed` is taken away.
  it('shows no value and reports none while it is mixed', () => {
    const { field, type, press, leave, reports, update } = show({ value: 4, mixed: true });
    act(() => field.focus());
    press('ArrowUp');
    press('Enter');
    type('');
    press('Enter');
    type('');
    leave();
    update({ value: 6 });
    expect([field.value, reports]).toEqual(['Mixed', []]);
    update({ value: 6, mixed: false });
    expect(field.value).toBe('6');
  });
});

describe('holding', () => {
  it('repeats ever faster, follows Shift and stops wherever the button is let go', () => {
    const { completed, reports } = show({ value: 0 });
    fireEvent.pointerDown(stepButton(0));
    // The first step comes after 400 + 390 = 790 ms, so at 789 there is none. The next waits 380
    // ms and the one after that 370 ms. With Shift held, 2 goes to 10 and not to 12.
    wait(400 + 389);
    expect(completed()).toEqual([]);
    wait(1 + 380);
    fireEvent.keyDown(document, { key: 'Shift', shiftKey: true });
    wait(370);
    fireEvent.pointerUp(document.body);
    wait(5000);
    expect(completed()).toEqual(['1', '2', '10']);
    expect(reports.at(-1)).toBe('onBlur 10');
  });

  it.each([
    ['the window loses the focus', () => fireEvent.blur(window)],
    ['the touch is cancelled', () => fireEvent.pointerCancel(stepButton(0))],
    ['the field goes away', cleanup],
  ])('stops when %s', (_, interrupt) => {
    const { reports } = show({ value: 0 });
    fireEvent.pointerDown(stepButton(0));
    interrupt();
    wait(5000);
    // An interrupted press does not count as a release, so not even the one step of a short press
    // is made.
    expect(reports).toEqual([]);
  });

  it('steps at the release of its own press only', () => {
    const { reports } = show({ value: 5 });
    // This release has no press before it and must do nothing. The press and release after it make
    // the single step from 5 to 4.
    fireEvent.pointerUp(stepButton(1));
    fireEvent.pointerDown(stepButton(1));
    fireEvent.pointerUp(stepButton(1));
    expect(reports).toEqual(['onChange 4', 'onComplete 4', 'onStep 4', 'onBlur 4']);
  });

  it('lets a held key step once an interval', () => {
    const { field, completed } = show({ value: 0 });
    // Steps fall at 0, 390 and 770. The events at 30 and 389 come too early after the first, and
    // 769 is just 379 ms after the second, 1 ms short of the 380 needed.
    for (const timeStamp of [0, 30, 389, 390, 769, 770]) {
      const keyDown = new KeyboardEvent('keydown', { key: 'ArrowUp', bubbles: true });
      // The time of an event is set when it is made and cannot be assigned, so it is defined anew
      // on the object.
      fireEvent(field, Object.defineProperty(keyDown, 'timeStamp', { value: 1000 + timeStamp }));
    }
    expect(completed()).toEqual(['1', '2', '3']);
  });
});

describe('the stepper', () => {
  it('rounds down to the decimals of its step, and Shift changes nothing', () => {
    const { type, leave, field, completed } = show({ step: 0.1 }, NumberStepper);
    type('20/3');
    leave();
    fireEvent.keyDown(field, { key: 'ArrowUp', shiftKey: true });
    // 20 / 3 is 6.66…, which is cut to 6.6 and not rounded to 6.7. The arrow with Shift then adds
    // a plain 0.1.
    expect(completed()).toEqual(['6.6', '6.7']);
  });

  it('has side buttons and a height of 30 on the hardware console', () => {
    configureKit({ platform: 'console' });
    const { field } = show({ style: { height: 20 } }, NumberStepper);
    const outer = field.closest<HTMLElement>('.fenn-base-input-number-side.input-num-panel');
    // The console's height wins over the 20 that the caller asked for.
    expect(outer?.style.getPropertyValue('--field-height')).toBe('30px');
    expect([0, 1].map((index) => stepButton(index).getAttribute('aria-disabled'))).toEqual(['false', 'true']);
  });
});
