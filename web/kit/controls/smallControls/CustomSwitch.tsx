import { Switch, type SwitchProps } from 'antd';
import { type AriaAttributes, type Ref, useState } from 'react';
import { useKitSize } from '../../config/componentConfig';
import { MIXED_VALUE_TEXT } from '../../locale/mixedValueText';
import { joinClasses } from '../joinClasses';
import type { TesterIdProps } from '../testerId';
import './switch.css';

type SwitchEvent = Parameters<NonNullable<SwitchProps['onChange']>>[1];

export interface CustomSwitchProps<Value>
  extends Omit<SwitchProps, 'checked' | 'value' | 'defaultValue' | 'onChange'>,
    AriaAttributes,
    TesterIdProps {
  /** Whether the switch is on. Without it the switch keeps its own state. */
  checked?: Value;
  /** The value that stands for on, such as 1. `uncheckedValue` stands for off. */
  checkedValue?: Value;
  uncheckedValue?: Value;
  mixed?: boolean;
  animation?: boolean;
  onChange?: (value: Value, event: SwitchEvent) => void;
  onClickSwitch?: (isOn: boolean) => void;
  ref?: Ref<HTMLButtonElement>;
}

export function CustomSwitch<Value = boolean>({
  checked,
  checkedValue = true as Value,
  uncheckedValue = false as Value,
  defaultChecked = false,
  mixed = false,
  animation = true,
  className,
  size,
  onChange,
  onClick,
  onClickSwitch,
  ...rest
}: CustomSwitchProps<Value>) {
  const [own, setOwn] = useState({ isOn: defaultChecked || mixed, mixed });
  if (own.mixed !== mixed) setOwn({ isOn: own.isOn || mixed, mixed });
  const isOn = mixed || (checked === undefined ? own.isOn : checked === checkedValue);

  return (
    <Switch
      // The description says that the values differ, because the role of a switch knows no third state.
      aria-description={mixed ? MIXED_VALUE_TEXT : undefined}
      {...rest}
      checked={isOn}
      size={useKitSize(size === 'default' ? 'middle' : size) === 'small' ? 'small' : 'medium'}
      className={joinClasses(
        className,
        'custom-switch',
        mixed && 'ant-switch-mixed',
        !animation && 'ant-switch-no-animation',
      )}
      onChange={(isNowOn, event) => {
        setOwn({ isOn: isNowOn, mixed });
        onChange?.(isNowOn ? checkedValue : uncheckedValue, event);
      }}
      onClick={(isNowOn, event) => {
        onClick?.(isNowOn, event);
        onClickSwitch?.(isNowOn);
      }}
    />
  );
}
