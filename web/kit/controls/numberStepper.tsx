/*
 * Fills in the defaults of a `KitInputNumber` and settles its layout by the `platform` setting.
 * Props that are not named in the parameter list travel through `rest`, which is spread first, so
 * the values worked out here win over it.
 */
import { useKitSetting } from '../config/kitSettings';
import { useKitMessage } from '../config/useKitMessage';
import { joinClasses } from './joinClasses';
import { KitInputNumber, type KitInputNumberProps, PrecisionType, precisionFromStep } from './numberInput';

export interface NumberStepperProps extends Omit<KitInputNumberProps, 'controls'> {
  /**
   * Takes the place of `controls`, which is omitted from the props above so that there is one
   * switch for the buttons.
   */
  isShowArrow?: boolean;
}

const DEFAULT_WIDTH_PX = 100;
const CONSOLE_HEIGHT_PX = 30;

/** The number field of the attribute panels. On the hardware console it always has its buttons at the sides. */
export function NumberStepper({
  value = 100,
  min = 0,
  max = 100,
  step = 1,
  shiftStep = step,
  precision,
  precisionType = PrecisionType.floor,
  isExpression = true,
  isShowArrow = true,
  controlsPosition,
  size = 'small',
  placeholder,
  style,
  className,
  ...rest
}: NumberStepperProps) {
  const message = useKitMessage();
  const isPc = useKitSetting('platform') === 'pc';

  // A `precision` of 0 counts as not given and is derived from the step. The caller's width is
  // kept on both platforms, but off `pc` the height is fixed and `size` is ignored.
  return (
    <KitInputNumber
      {...rest}
      value={value}
      min={min}
      max={max}
      step={step}
      shiftStep={shiftStep}
      precisionType={precisionType}
      isExpression={isExpression}
      precision={precision || precisionFromStep(step)}
      controls={isShowArrow}
      controlsPosition={isPc ? controlsPosition : 'side'}
      size={isPc ? size : 'middle'}
      placeholder={placeholder ?? message('common-input-hint')}
      style={{ ...style, width: style?.width ?? DEFAULT_WIDTH_PX, height: isPc ? style?.height : CONSOLE_HEIGHT_PX }}
      className={joinClasses('base-input-num', !isPc && 'input-num-panel', className)}
    />
  );
}
