import { type MouseEvent, useId } from 'react';
import { InputIp, type InputIpProps } from './InputIp';
import './addressRow.css';

export interface AddressRowProps extends Omit<InputIpProps, 'aria-label' | 'aria-describedby'> {
  label: string;
  /** Why the address has to be filled in. It marks the address, and stands in the tooltip of the mark. */
  requiredText?: string;
  /** What is wrong with the address. */
  error?: string;
}

/** Puts the focus into the field of this row. Two forms on one page may have fields with the same id. */
function focusOwnField(event: MouseEvent<HTMLLabelElement>): void {
  event.preventDefault();
  event.currentTarget.parentElement?.querySelector('input')?.focus();
}

/** A row with one address, its label before it and its error below. */
export function AddressRow({ label, requiredText, error, ...input }: AddressRowProps) {
  const errorId = useId();
  return (
    <div className="fenn-address-row" data-invalid={error !== undefined}>
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: no key reaches a label. */}
      <label htmlFor={input.id} onClick={focusOwnField}>
        {label}
        {requiredText !== undefined && <abbr title={requiredText}>*</abbr>}
      </label>
      <InputIp {...input} aria-label={label} aria-describedby={error === undefined ? undefined : errorId} />
      {error !== undefined && (
        <p id={errorId} role="alert">
          {error}
        </p>
      )}
    </div>
  );
}
