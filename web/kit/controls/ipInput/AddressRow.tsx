import { type MouseEvent, useId } from 'react';
import { InputIp, type InputIpProps } from './InputIp';
import './addressRow.css';

export interface AddressRowProps extends Omit<InputIpProps, 'aria-label' | 'aria-describedby'> {
  label: string;
  /** Marks the address as one that has to be filled in, and says so in the mark's tooltip. */
  requiredText?: string;
  /** What is wrong with the address. */
  error?: string;
}

/** Two forms may stand on one page, and by its id alone a label would lead to the field of the first. */
function focusOwnField(event: MouseEvent<HTMLLabelElement>): void {
  event.preventDefault();
  event.currentTarget.parentElement?.querySelector('input')?.focus();
}

/** One address of a form, with its label before it and its error below. */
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
