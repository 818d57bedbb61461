import { Form } from 'antd';
import { type BindingMark, FaderKnobBadge } from '../../kit/controls/faderKnobBadge';
import { joinClasses } from '../../kit/controls/joinClasses';
import { TitledNumberInput, type TitledNumberInputProps } from './TitledNumberInput';

type NumberChange = Readonly<Record<string, number>>;

/** Further settings of a number field, which depend on the other values of its form. */
export type NumberSettings = Pick<TitledNumberInputProps, 'min' | 'max' | 'step' | 'defaultValue'>;

export interface FaderKnobAttrItemProps
  extends Omit<TitledNumberInputProps, 'value' | 'min' | 'max' | 'onChange' | 'onAfterChange' | 'onBlur'> {
  /** The name of the field in the owner's form, below that of its parent. */
  paramKey: string;
  parentField?: { name: string };
  param: { min?: number; max?: number; isDisabled?: boolean };
  /** The knob or fader that moves the attribute. */
  fadersKnobsConfigItem?: BindingMark;
  resetAttributeItem?(values: Readonly<Record<string, unknown>>): NumberSettings;
  isLockAspect?: boolean;
  /** The ratio of width to height, which `resetAttributeItem` gets. */
  initAspectValue?: number;
  isDisabled?: boolean;
  IsNormalScreen?: boolean;
  onValueChangeStop?(change: NumberChange): void;
  /** Called when the field was left with a value. */
  onBlurChange?(change: NumberChange, key: string): void;
}

/** A number in an attribute panel, which is a field of the form around it. */
export function FaderKnobAttrItem(props: FaderKnobAttrItemProps) {
  const { paramKey, parentField, param, fadersKnobsConfigItem, resetAttributeItem, ...others } = props;
  const { isLockAspect = false, initAspectValue = 0, isDisabled, IsNormalScreen = true, ...reports } = others;
  const { onValueChangeStop, onBlurChange, ...field } = reports;
  const values = Form.useWatch([], Form.useFormInstance());
  const { min, max } = param;
  const settings = resetAttributeItem?.({ ...values, ratioEnable: isLockAspect, aspect: initAspectValue });

  return (
    <div className="attr-item">
      {fadersKnobsConfigItem && (
        <div className={joinClasses('badge-row', IsNormalScreen && 'normal-screen')}>
          <FaderKnobBadge {...fadersKnobsConfigItem} />
        </div>
      )}
      <Form.Item noStyle name={parentField ? [parentField.name, paramKey] : [paramKey]}>
        <TitledNumberInput
          {...field}
          min={min}
          max={max}
          {...settings}
          disabled={Boolean(isDisabled || param.isDisabled)}
          onAfterChange={(value) => onValueChangeStop?.({ [paramKey]: value })}
          onBlur={(value) => {
            if (value !== undefined) onBlurChange?.({ [paramKey]: value }, paramKey);
          }}
        />
      </Form.Item>
    </div>
  );
}
