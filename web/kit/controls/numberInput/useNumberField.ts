import { type ChangeEvent, type FocusEvent, type KeyboardEvent, useLayoutEffect, useRef } from 'react';
import { isStrayCharacter } from '../isStrayCharacter';
import { keepEscape } from '../keepEscape';
import { useKeypad } from '../keypadEvents';
import { useLateDisabling } from '../useLateDisabling';
import { useLiveState } from '../useLiveState';
import { useUnsentNotice } from '../useUnsentNotice';
import { CLEARED_EXPRESSION, isParsableExpression } from './expression';
import { displayText, entryForValue, entryOf, followValue, type NumberRules } from './numberEntry';
import type { NumberBehaviour, TextSetter } from './numberInputProps';
import { committedNumber, enteredNumber } from './settleNumber';
import { isStepBlocked, PressDirection, repeatIntervalMs, stepNumber } from './stepNumber';
import { toNumberKeys, typeNumber } from './typeNumber';

const STEP_KEYS: Record<string, PressDirection> = {
  ArrowUp: PressDirection.zoomIn,
  ArrowDown: PressDirection.zoomOut,
};
const CLEARING_KEYS = ['Backspace', 'Delete'];

/** Gives a number field its content, and tells its owner when the operator types, steps and leaves. */
export function useNumberField(props: NumberBehaviour, rules: NumberRules) {
  const { value, mixed = false } = props;
  const { precision } = rules;
  const [entry, live] = useLiveState(entryForValue(value, mixed, precision));
  const late = useLateDisabling(props.disabled);
  const keypad = useKeypad({ onEnter: (field) => field.blur(), disabled: late.isDisabled, onInterrupt: dropEntry });
  const heldKey = useRef({ repeatCount: 0, lockedUntil: 0 });
  const pressedKeys = useRef(new Map<string, string>());
  // Whether the operator has typed or stepped what the field holds, and its owner has not replaced that since.
  const isTouched = useRef(false);
  // What the owner had before the operator began to type, since it may hear of every digit.
  const valueBefore = useRef(value);

  useUnsentNotice(() => {
    const { isTyped, text, expression } = live.get();
    // An owner that hears of each digit has the number already.
    const isHeard = props.onChange && !(props.useBlur && props.onBlur);
    const isUnsent = isTouched.current && !isHeard;
    dropEntry();
    if (!isUnsent) return undefined;
    return expression.hasCalcResult ? (isTyped ? text : undefined) : expression.expressionStr;
  }, late.isDisabled);

  useLayoutEffect(() => {
    const next = followValue(live.get(), value, mixed, precision);
    // The field shows the owner's value again, so leaving it must not hand in the rounded text of that.
    if (next !== live.get() && !next.expression.expressionStr) isTouched.current = false;
    live.set(next);
  }, [live, value, mixed, precision]);

  // A number that was typed for differing values, and refused, must not stay: the next visit would commit it.
  useLayoutEffect(() => {
    if (mixed && !isTouched.current && !live.get().isMixed) live.set(entryForValue(value, mixed, precision));
  });

  const setText: TextSetter = (text) => live.set(entryOf(String(text)));

  /** Whether the values still differ. A mixed field that was emptied and left must not make them all 0. */
  function isStillMixed() {
    const { isMixed, text, expression } = live.get();
    const hasNoNumber = isMixed || (mixed && !rules.allowClear && !/\d/.test(text));
    return hasNoNumber && (expression.hasCalcResult || !isParsableExpression(expression.expressionStr));
  }

  const isCleared = () => rules.allowClear && displayText(live.get(), rules) === '';

  /** Shows the true value again. What was typed into a field that is disabled before the commit was never taken. */
  function dropEntry() {
    isTouched.current = false;
    pressedKeys.current.clear();
    live.set(entryForValue(value, mixed, precision));
  }

  /** Gives up what was typed, and tells the owner if it has taken that already. */
  function takeBackEntry() {
    // All others still have the true value, which somebody else may have changed meanwhile.
    const before = props.onChange ? valueBefore.current : value;
    isTouched.current = false;
    live.set(entryForValue(before, mixed, precision));
    if (!mixed && typeof before === 'number' && before !== value) props.onChange?.(before, setText);
  }

  /** Makes a step. Gives the new value, or nothing when none was made. */
  function step(direction: PressDirection, isShift: boolean): number | undefined {
    if (props.disabled || isStepBlocked(live.get(), direction, rules)) return undefined;
    const next = stepNumber(live.get(), direction, isShift, rules);
    isTouched.current = true;
    setText(next.toFixed(precision));
    props.onChange?.(next, setText);
    props.onComplete?.(next);
    props.onStep?.(next, setText);
    return next;
  }

  function commit() {
    if (props.disabled) return;
    const isVisit = !isTouched.current;
    isTouched.current = false;
    if (isStillMixed()) return live.set(entryForValue(value, mixed, precision));
    if (isCleared()) {
      live.set({ ...entryOf(''), ...(rules.isExpression && { expression: CLEARED_EXPRESSION }) });
      return props.onBlur?.();
    }
    const { value: entered, text } = committedNumber(live.get(), rules);
    // A mere visit hands back the very value. The shown text may be rounded, and the range may have become narrower.
    const committed = isVisit && typeof value === 'number' ? value : entered;
    setText(committed.toFixed(precision));
    props.onChange?.(committed, setText);
    props.onComplete?.(committed);
    props.onBlur?.(committed, setText);
    props.onContextAfter?.(text, setText);
  }

  function showEnteredNumber(): number | undefined {
    if (isStillMixed() || isCleared()) return undefined;
    const entered = enteredNumber(live.get(), rules);
    const text = entered.toFixed(precision);
    setText(text);
    props.onChange?.(Number(text));
    return entered;
  }

  function onChange(event: ChangeEvent<HTMLInputElement>) {
    if (!live.get().isTyped) valueBefore.current = value;
    isTouched.current = true;
    const { entry: typed, report } = typeNumber(live.get(), event.target.value, rules);
    live.set(typed);
    if (props.disabled) return;
    if (report === '' || (report !== undefined && !(props.useBlur && props.onBlur))) props.onChange?.(report, setText);
  }

  function onKeyDown(event: KeyboardEvent<HTMLInputElement>) {
    // The keys of an input method choose among its candidates, and are left to it.
    if (event.nativeEvent.isComposing || event.key === 'Process') return;
    pressedKeys.current.set(event.code, event.key);
    if (isStrayCharacter(event, toNumberKeys(rules))) event.preventDefault();
    if (event.key === 'Escape') {
      if (!live.get().isTyped) return dropEntry();
      keepEscape(event);
      return takeBackEntry();
    }
    const direction = STEP_KEYS[event.key];
    if (!direction) return;
    event.preventDefault();
    if (event.timeStamp < heldKey.current.lockedUntil) return;
    const repeatCount = heldKey.current.repeatCount + 1;
    heldKey.current = { repeatCount, lockedUntil: event.timeStamp + repeatIntervalMs(repeatCount) };
    step(direction, event.shiftKey);
  }

  function onKeyUp(event: KeyboardEvent<HTMLInputElement>) {
    heldKey.current = { repeatCount: 0, lockedUntil: 0 };
    // Only a key that also went down here counts: the Enter that opened a dialog must not commit its first field.
    const key = pressedKeys.current.get(event.code) ?? '';
    pressedKeys.current.delete(event.code);

    if (CLEARING_KEYS.includes(key) && live.get().isMixed && !event.currentTarget.readOnly) {
      isTouched.current = true;
      setText('');
    }
    if (key !== 'Enter' && key !== '=') return;
    const entered = showEnteredNumber();
    if (key === 'Enter') event.currentTarget.blur();
    if (entered === undefined) return;
    if (key === 'Enter') props.onPressEnter?.(entered);
    else if (rules.isExpression) props.onPressEqual?.(entered);
  }

  function onFocus(event: FocusEvent<HTMLInputElement>) {
    isTouched.current = false;
    keypad.attach(event.target);
    late.setEntered(true);
    event.target.select();
    props.onFocus?.(true);
  }

  function onBlur() {
    keypad.detach();
    pressedKeys.current.clear();
    props.onFocus?.(false);
    commit();
    late.setEntered(false);
  }

  return { entry, step, isDisabled: late.isDisabled, fieldHandlers: { onChange, onKeyDown, onKeyUp, onFocus, onBlur } };
}
