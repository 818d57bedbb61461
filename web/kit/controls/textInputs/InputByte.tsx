import { type ReactNode, useContext } from 'react';
import { KitComponentConfigContext, useKitSize } from '../../config/componentConfig';
import { useKitMessage } from '../../config/useKitMessage';
import { MIXED_VALUE_TEXT } from '../../locale/mixedValueText';
import { countTextWidth } from '../textWidth';
import { InputByteType, LimitedTextField, type LimitedTextFieldProps } from './LimitedTextField';
import { type LengthCalcMode, measureTextBytes } from './textBytes';

export interface InputByteProps extends LimitedTextFieldProps {
  /** Whether white space around the text is removed when the field is left. */
  isTrim?: boolean;
  lengthCalcMode?: LengthCalcMode;
  /** What is shown under a required field that was left blank. */
  errorTips?: ReactNode;
}

export interface PanelInputByteProps extends LimitedTextFieldProps {
  /** Whether characters are counted in place of their display width. */
  useCharLengthLimit?: boolean;
  /** Whether `inputBlur` is also called when the field is left blank. */
  enableEmptyBlur?: boolean;
}

/** A text field whose `maxLength` counts bytes. A blank text is reported like any other. */
export function InputByte({ isTrim = true, lengthCalcMode, errorTips, size, id, ...rest }: InputByteProps) {
  const { inputByte } = useContext(KitComponentConfigContext);
  const mode = (lengthCalcMode ?? inputByte?.lengthCalcMode) === 'number' ? 'number' : 'byte';

  return (
    <LimitedTextField
      {...rest}
      id={id ?? (rest.type === InputByteType.input ? undefined : rest.type)}
      size={useKitSize(size)}
      wrapperClass="input-byte-wrapper"
      mixedText={MIXED_VALUE_TEXT}
      errorText={errorTips}
      form={{
        measure: (text) => measureTextBytes(text, mode),
        pasteFreesSelection: true,
        pasteKeepsLineBreaks: true,
        trimsOnBlur: isTrim,
        blankOnBlur: 'report',
        valueSettlesError: false,
      }}
    />
  );
}

/** The name field of the panels: `maxLength` counts display width, and a field left blank shows `value` again. */
export function PanelInputByte({ useCharLengthLimit, enableEmptyBlur, ...rest }: PanelInputByteProps) {
  const message = useKitMessage();

  return (
    <LimitedTextField
      {...rest}
      data-tester-id={`input-byte-${rest.type ?? InputByteType.input}`}
      wrapperClass="wrapper"
      mixedText={message('input-number-mix-text')}
      errorText={message('common-input-required', { item: message('device-attribute-name') })}
      errorTesterId={rest['data-tester-id']}
      form={{
        measure: useCharLengthLimit ? (text) => text.length : countTextWidth,
        pasteFreesSelection: false,
        pasteKeepsLineBreaks: rest.supportMultiline ?? false,
        trimsOnBlur: true,
        blankOnBlur: enableEmptyBlur ? 'restoreAndTell' : 'restore',
        valueSettlesError: true,
      }}
    />
  );
}
