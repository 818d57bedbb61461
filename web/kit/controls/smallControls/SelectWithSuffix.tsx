import { type RefSelectProps, Select, type SelectProps } from 'antd';
import type { ReactNode, Ref } from 'react';
import { useKitSize } from '../../config/componentConfig';
import { joinClasses } from '../joinClasses';
import type { TesterIdProps } from '../testerId';
import { ARROW_ICON, REMOVE_ICON, withClearIcon } from './selectIcons';
import { isMixedEntry, MIXED_ENTRY, useMixedSelection } from './useMixedSelection';
import './select.css';

export interface SelectWithSuffixProps<Value>
  extends Omit<SelectProps<Value>, 'suffix' | 'suffixIcon' | 'clearIcon'>,
    TesterIdProps {
  /** The unit, shown before the arrow. */
  suffix?: string;
  suffixIcon?: ReactNode;
  clearIcon?: ReactNode;
  mixed?: boolean;
  ref?: Ref<RefSelectProps>;
}

/** What stands for a chosen number that has no name among the choices. */
const NAMELESS = '--';

/** Whether the choices are numbers that the operator reads as such, like frame rates. */
const areNumbers = (options: readonly { label?: ReactNode }[] = []) =>
  options.every(({ label }) => label === undefined || !Number.isNaN(Number.parseFloat(String(label))));

export function SelectWithSuffix<Value>({
  value,
  defaultValue,
  mixed = false,
  suffix,
  suffixIcon = ARROW_ICON,
  clearIcon,
  allowClear,
  size,
  className,
  onChange,
  ...rest
}: SelectWithSuffixProps<Value>) {
  const selection = useMixedSelection({
    value,
    defaultValue,
    mixed,
    mixedValue: rest.mode ? [MIXED_ENTRY] : MIXED_ENTRY,
  });
  return (
    <Select<Value>
      removeIcon={REMOVE_ICON}
      // A device may have a value that is not offered. Its bare number would tell the operator nothing.
      labelRender={({ label, value: chosen }) =>
        label ?? (typeof chosen === 'number' && !areNumbers(rest.options) ? NAMELESS : chosen)
      }
      {...rest}
      value={selection.shown}
      size={useKitSize(size)}
      allowClear={withClearIcon(allowClear, clearIcon)}
      className={joinClasses(className, selection.isMixed && 'ant-select-mixed')}
      suffix={
        <div className="select-suffix gap-4">
          <span className="select-suffix-text">{suffix}</span>
          {suffixIcon}
        </div>
      }
      onChange={(choice, option) => {
        // Values and options come in the same order.
        const options =
          Array.isArray(choice) && Array.isArray(option)
            ? option.filter((_, position) => !isMixedEntry(choice[position]))
            : option;
        const chosen = selection.choose(choice) as Value;
        onChange?.(chosen, options);
      }}
    />
  );
}
