import { useEffect, useState } from 'react';
import { useKitMessage } from '../config/useKitMessage';
import { InputByte } from '../controls/textInputs';
import type { FieldControlProps } from './FieldControl';

const MOST_DIGITS = 8;

/**
 * A field for a whole number, which is taken as it is typed or not at all. An entry that is empty, fractional or out of
 * range is marked and stays. Other number fields would correct it, and send a value that nobody has entered.
 */
export function ExactNumberField({ state, label, onMove, onRelease, onFlaw }: FieldControlProps) {
  const message = useKitMessage();
  const { value, mixed, min, max, step, suffix, obstacle } = state;
  const [typed, setTyped] = useState<string>();
  const isAllowed = (text: string) =>
    /^\d+$/.test(text) && Number(text) >= min && Number(text) <= max && Number(text) % step === 0;
  // Whether the entry was refused. It stays marked when another setting changes the range, since it has not been taken.
  const [isRefused, setRefused] = useState(false);
  const isFlawed = typed !== undefined && (isRefused || !isAllowed(typed));

  useEffect(() => {
    if (!isFlawed) return undefined;
    onFlaw(true);
    return () => onFlaw(false);
  }, [isFlawed, onFlaw]);

  function type(text?: string): void {
    setTyped(text);
    setRefused(false);
  }

  function commit(): void {
    if (typed === undefined) return;
    if (!isAllowed(typed)) {
      setRefused(true);
      return;
    }
    type();
    if (Number(typed) === value && !mixed) return;
    onMove(Number(typed));
    onRelease();
  }

  return (
    <span className="fenn-field-exact">
      <InputByte
        aria-label={label}
        inputMode="numeric"
        value={typed ?? (mixed ? '' : String(value ?? ''))}
        mixed={mixed && typed === undefined}
        status={isFlawed ? 'error' : undefined}
        suffix={suffix}
        maxLength={MOST_DIGITS}
        disabled={obstacle !== undefined}
        onChange={({ target }) => type(target.value)}
        onKeyDown={({ key }) => key === 'Escape' && type()}
        inputBlur={commit}
      />
      {isFlawed && (
        <span role="alert">{message(step > 1 ? 'form.multiple' : 'form.wholeNumber', { min, max, step })}</span>
      )}
    </span>
  );
}
