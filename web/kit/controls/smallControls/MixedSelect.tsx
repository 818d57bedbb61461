import { TreeSelect, type TreeSelectProps } from 'antd';
import { useKitSize } from '../../config/componentConfig';
import { MIXED_VALUE_TEXT } from '../../locale/mixedValueText';
import { KitIcon } from '../iconFont';
import { joinClasses } from '../joinClasses';
import type { TesterIdProps } from '../testerId';
import { ARROW_ICON, REMOVE_ICON, withClearIcon } from './selectIcons';
import { useMixedSelection } from './useMixedSelection';
import './select.css';

export interface MixedSelectProps<Value> extends TreeSelectProps<Value>, TesterIdProps {
  mixed?: boolean;
}

/** A select over a tree, which can show that the values differ. */
export function MixedSelect<Value>({
  value,
  defaultValue,
  mixed = false,
  suffixIcon = ARROW_ICON,
  allowClear,
  size,
  className,
  placeholder,
  onChange,
  ...rest
}: MixedSelectProps<Value>) {
  const isMultiple = Boolean(rest.multiple || rest.treeCheckable);
  // "Mixed" is the placeholder here, since a tree takes only values that are nodes of it. It gives way to a search.
  const selection = useMixedSelection({ value, defaultValue, mixed, mixedValue: isMultiple ? [] : null });
  return (
    <TreeSelect<Value>
      removeIcon={REMOVE_ICON}
      suffix={suffixIcon}
      switcherIcon={<KitIcon type="icon-arrow-down-s-line" />}
      {...rest}
      value={selection.shown}
      placeholder={selection.isMixed ? MIXED_VALUE_TEXT : placeholder}
      size={useKitSize(size)}
      allowClear={withClearIcon(allowClear)}
      className={joinClasses(className, selection.isMixed && 'ant-select-mixed')}
      onChange={(choice, labels, extra) => {
        const chosen = selection.choose(choice);
        onChange?.(chosen, labels, extra);
      }}
    />
  );
}
