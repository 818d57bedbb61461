/*
 * Gives antd's text input the kit's size, turns autofill off by default and draws the password eye
 * with kit icons. The variants hang on `KitInput` just as antd hangs them on `Input`. `TextArea`,
 * `Search` and `Group` are antd's own, so the kit's size and the check for a held Enter do not
 * reach them.
 */
import { Input, type InputProps, type InputRef } from 'antd';
import type { ComponentProps, Ref } from 'react';
import { useKitSize } from '../../config/componentConfig';
import { KitIcon } from '../iconFont';
import { joinClasses } from '../joinClasses';
import type { TesterIdProps } from '../testerId';
import './textInputs.css';

export interface KitInputProps extends InputProps, TesterIdProps {
  ref?: Ref<InputRef>;
}

export type InputPasswordProps = ComponentProps<typeof Input.Password> & TesterIdProps;

export function KitInput({ size, autoComplete = 'off', onPressEnter, ...rest }: KitInputProps) {
  return (
    <Input
      {...rest}
      size={useKitSize(size)}
      autoComplete={autoComplete}
      // A key that is held may have opened the dialog of this field, and must not confirm that too.
      onPressEnter={(event) => event.repeat || onPressEnter?.(event)}
    />
  );
}

export function InputPassword({ className, ...rest }: InputPasswordProps) {
  return <Input.Password {...rest} className={joinClasses(className, 'fenn-input-password')} iconRender={drawEye} />;
}

KitInput.TextArea = Input.TextArea;
KitInput.Search = Input.Search;
KitInput.Group = Input.Group;
KitInput.Password = InputPassword;

/**
 * May stand below `InputPassword`, which reads it only when it is drawn, after the module has
 * loaded.
 */
const drawEye = (isShown: boolean) => <KitIcon type={isShown ? 'icon-eye-fill' : 'icon-eye-off-line'} />;
