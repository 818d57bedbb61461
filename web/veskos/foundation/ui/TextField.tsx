import { useEffect, useRef } from 'react';
import { InputByte, type InputByteHandle, InputByteType } from '../../../kit/controls/textInputs';

export const NAME_MAX_BYTES = 64;

interface TextFieldProps {
  id: string;
  label: string;
  value: string;
  maxBytes?: number;
  isSecret?: boolean;
  takesFocus?: boolean;
  /** The description of an error in the text. */
  flaw?: string;
  onChange(text: string): void;
  onEnter(): void;
}

export function TextField({
  id,
  label,
  value,
  maxBytes,
  isSecret,
  takesFocus,
  flaw,
  onChange,
  onEnter,
}: TextFieldProps) {
  const field = useRef<InputByteHandle>(null);
  useEffect(() => {
    // Done any later, this would select what a quick hand has typed already, and the next letter would replace it.
    if (takesFocus) field.current?.focus();
  }, [takesFocus]);

  return (
    <div className="field">
      <label htmlFor={id}>{label}</label>
      <InputByte
        ref={field}
        id={id}
        type={isSecret ? InputByteType.password : InputByteType.input}
        isTrim={!isSecret}
        maxLength={maxBytes}
        status={flaw ? 'error' : undefined}
        value={value}
        onChange={({ target }) => onChange(target.value)}
        onDefinePressEnter={() => {
          onEnter();
          // After a refusal the focus returns, so that the operator can correct the text.
          field.current?.focus();
        }}
      />
      {flaw && <span className="flaw">{flaw}</span>}
    </div>
  );
}
