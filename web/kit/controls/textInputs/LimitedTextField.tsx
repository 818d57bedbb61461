/*
 * Draws a length-limited text field as a single line, a password or a text area, with an error
 * line below it. `useLimitedText` supplies the text, the handlers and the error state, and the
 * antd field draws them. The components that wrap this one choose the measure and the blur and
 * paste rules through `form`. Owners reach the field through a handle that looks up the DOM
 * element at each call.
 */
import type { GetProps, GetRef, InputProps, InputRef } from 'antd';
import { type ReactNode, type Ref, useId, useImperativeHandle, useRef } from 'react';
import { joinClasses } from '../joinClasses';
import type { TesterIdProps } from '../testerId';
import { KitInput } from './KitInput';
import { type LimitedTextProps, type TextForm, useLimitedText } from './useLimitedText';

export enum InputByteType {
  input = 'input',
  password = 'password',
  textArea = 'textArea',
}

export interface InputByteHandle extends Pick<InputRef, 'blur' | 'select' | 'setSelectionRange'> {
  readonly input: HTMLInputElement | HTMLTextAreaElement | undefined;
  /** Puts the focus here, with the whole text selected. */
  focus(): void;
  /** Puts the focus here, with the caret at the end. */
  autofocus(): void;
  getContainer(): DOMRect | undefined;
  getInputInfo(): string | undefined;
  /** Shows this text, and reports nothing. */
  revert(text: string): void;
}

export interface LimitedTextFieldProps
  extends LimitedTextProps,
    TesterIdProps,
    Omit<InputProps, keyof LimitedTextProps | 'type' | 'form'> {
  type?: `${InputByteType}`;
  /** The patterns of what is removed from the text. */
  regular?: readonly RegExp[];
  autoSize?: GetProps<typeof KitInput.TextArea>['autoSize'];
  parentRef?: Ref<InputByteHandle>;
  ref?: Ref<InputByteHandle>;
}

/**
 * What the wrapping component decides, not its caller. `limit` and `patterns` are left out of
 * `form` because they are made from the caller's `maxLength` and `regular`.
 */
interface FormProps {
  form: Omit<TextForm, 'limit' | 'patterns'>;
  wrapperClass: string;
  mixedText: string;
  errorText: ReactNode;
  errorTesterId?: string;
}

/** Draws both forms of the length-limited text field. */
export function LimitedTextField(props: LimitedTextFieldProps & FormProps) {
  const { form, wrapperClass, mixedText, errorText, errorTesterId, ...callerProps } = props;
  const { type, regular = [], maxLength, autoSize, parentRef, ref, ...textProps } = callerProps;
  const { value, required, select, mixed, supportMultiline, onDefinePressEnter, ...eventProps } = textProps;
  // What is named in these lines must stay out of `passedOn`, which goes to the antd input. The
  // hook gets it through `textProps` instead, and the handlers come back in `fieldHandlers`.
  const { inputFocus, inputBlur, updateCursorPos, onChange, onBlur, onFocus, onKeyDown, ...passedOn } = eventProps;

  const errorId = useId();
  const inputRef = useRef<InputRef>(null);
  const textAreaRef = useRef<GetRef<typeof KitInput.TextArea>>(null);
  // Only one of the two fields is drawn, so at most one ref is filled. Before mounting, the result
  // is undefined.
  const getField = () => inputRef.current?.input ?? textAreaRef.current?.resizableTextArea?.textArea;
  // Without a `maxLength` the limit is Infinity, so that the hook needs no special case for a
  // field without one.
  const { text, nativeLimit, isErrorShown, revert, fieldHandlers } = useLimitedText(
    textProps,
    { ...form, limit: maxLength ?? Infinity, patterns: regular },
    { get: getField, isSecret: type === InputByteType.password },
  );
  // Has no dependency list, so the handle is made anew after each render and holds the newest
  // `revert`. When both refs are given, only `parentRef` is filled.
  useImperativeHandle(parentRef ?? ref, () => createHandle(getField, revert));

  // Spread after `passedOn`, so that the text, the handlers and the error state win over what the
  // caller passed.
  const common = {
    ...fieldHandlers,
    id: props.id,
    style: props.style,
    disabled: props.disabled,
    className: joinClasses(props.className, mixed && 'base-input-mixed'),
    value: text,
    // "Mixed" is a placeholder, so that it can neither be edited into a name nor reported as one.
    placeholder: mixed ? mixedText : props.placeholder,
    maxLength: nativeLimit,
    autoComplete: 'off',
    spellCheck: false,
    status: isErrorShown ? 'error' : props.status,
    'aria-label': props['aria-label'],
    'aria-required': required,
    'aria-invalid': isErrorShown || props['aria-invalid'],
    'aria-describedby': isErrorShown ? errorId : props['aria-describedby'],
    'data-tester-id': props['data-tester-id'],
  } as const;
  const Field = type === InputByteType.password ? KitInput.Password : KitInput;
  // Counts in the units of the limit. In bytes, "ab中" with a `maxLength` of 10 reads "4 / 10", and
  // without a `maxLength` just "4".
  const formatCount = () => [form.measure(text), maxLength].filter((count) => count !== undefined).join(' / ');

  // The text area gets only `common`, so other input properties, such as `size` or `prefix`, take
  // effect only in the single-line forms.
  return (
    <div className={joinClasses(wrapperClass, 'fenn-limited-text')}>
      {type === InputByteType.textArea ? (
        <KitInput.TextArea {...common} ref={textAreaRef} autoSize={autoSize} showCount={{ formatter: formatCount }} />
      ) : (
        <Field {...passedOn} {...common} ref={inputRef} />
      )}
      {isErrorShown && (
        <div id={errorId} role="alert" className="fenn-limited-text-error" data-tester-id={errorTesterId}>
          {errorText}
        </div>
      )}
    </div>
  );
}

function createHandle(getField: () => InputByteHandle['input'], revert: (text: string) => void): InputByteHandle {
  function focusFrom(caretStart: 'start' | 'end') {
    const field = getField();
    field?.focus();
    // Both ends at the text's length give a bare caret, while a start of 0 selects everything. For
    // "old" that is 3 to 3 or 0 to 3.
    field?.setSelectionRange(caretStart === 'start' ? 0 : field.value.length, field.value.length);
  }

  return {
    // A getter, so that it gives the element present at the time of reading, not the one from when
    // the handle was made.
    get input() {
      return getField();
    },
    focus: () => focusFrom('start'),
    autofocus: () => focusFrom('end'),
    blur: () => getField()?.blur(),
    select: () => getField()?.select(),
    setSelectionRange: (start, end, direction) => getField()?.setSelectionRange(start, end, direction),
    getContainer: () => getField()?.getBoundingClientRect(),
    getInputInfo: () => getField()?.value,
    revert,
  };
}
