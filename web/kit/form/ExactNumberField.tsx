import { useEffect } from 'react';
import { useKitMessage } from '../config/useKitMessage';
import { InputByte } from '../controls/textInputs';
import { useTypedText } from '../controls/useTypedText';
import type { FieldState } from './section';

const MOST_DIGITS = 8;

/** Gives the usual digits for those of full width, which an input method types. */
const toNarrow = (text: string) => text.normalize('NFKC');

interface ExactNumberFieldProps {
  state: Pick<FieldState, 'value' | 'mixed' | 'min' | 'max' | 'step' | 'suffix' | 'obstacle'>;
  label: string;
  onMove(value: number): void;
  onRelease?(): void;
  /** Called when the field holds an entry that cannot be taken, and when it no longer does. */
  onFlaw?(isFlawed: boolean): void;
}

/**
 * A field for a whole number, which is taken as it is typed or not at all. An entry that is empty, fractional or out of
 * range is marked and stays. Other number fields would correct it, and send a value that nobody has entered.
 */
export function ExactNumberField({ state, label, onMove, onRelease, onFlaw }: ExactNumberFieldProps) {
  const message = useKitMessage();
  const { value, mixed, min, max, step, suffix, obstacle } = state;
  const isAllowed = (text: string) =>
    /^\d+$/.test(text) && Number(text) >= min && Number(text) <= max && Number(text) % step === 0;
  const {
    typed: entry,
    flaw,
    field,
  } = useTypedText({
    value: mixed ? '' : String(value ?? ''),
    isDisabled: obstacle !== undefined,
    take(text) {
      const number = toNarrow(text);
      if (!isAllowed(number)) return 'refused';
      onMove(Number(number));
      onRelease?.();
      return undefined;
    },
  });
  const typed = entry && toNarrow(entry);
  // A refused entry stays marked when another setting changes the range, since it has not been taken. One that is still
  // being typed is marked only if no further digit could make it right.
  const isFlawed = typed !== undefined && (flaw !== undefined || !/^\d*$/.test(typed) || Number(typed) > max);

  useEffect(() => {
    if (!isFlawed || !onFlaw) return undefined;
    onFlaw(true);
    return () => onFlaw(false);
  }, [isFlawed, onFlaw]);

  return (
    <span className="fenn-field-exact">
      <InputByte
        {...field}
        // As in other number fields, what is typed replaces the old number.
        onFocus={({ target }) => {
          field.onFocus();
          target.select();
        }}
        aria-label={label}
        inputMode="numeric"
        mixed={mixed && typed === undefined}
        status={isFlawed ? 'error' : undefined}
        suffix={suffix && <span className="fenn-number-suffix">{suffix}</span>}
        maxLength={MOST_DIGITS}
      />
      {isFlawed && (
        <span role="alert">{message(step > 1 ? 'form.multiple' : 'form.wholeNumber', { min, max, step })}</span>
      )}
    </span>
  );
}
