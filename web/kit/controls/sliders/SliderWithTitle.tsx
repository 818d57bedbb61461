import { Tooltip } from 'antd';
import { type CSSProperties, type ReactNode, useId } from 'react';
import { clamp } from '../../../common/clamp';
import { useKitSetting } from '../../config/kitSettings';
import { useKitMessage } from '../../config/useKitMessage';
import { type BindingMark, FaderKnobBadge } from '../faderKnobBadge';
import { KitIcon } from '../iconFont';
import { joinClasses } from '../joinClasses';
import { PrecisionType, precisionFromStep } from '../numberInput';
import { SliderWithInput, type SliderWithInputProps } from './SliderWithInput';
import { TitleReset } from './TitleReset';

interface TitleProps {
  title?: ReactNode;
  /** What stands first in the title row. */
  children?: ReactNode;
  /** The fader or knob that is bound to the value. */
  fadersKnobsConfig?: BindingMark;
  showReset?: boolean;
  /** What a reset reports through `onChange` when there is no `onResetItem`. */
  defaultValue?: number;
  onResetItem?: () => void;
  /** The message id of the tooltip on the title. */
  titleTips?: string;
  showTitleTips?: boolean;
}

export interface SliderWithTitleProps extends TitleProps, Omit<SliderWithInputProps, 'marks' | 'label'> {
  inputNumWidth?: number;
  /** How many decimals the number has. With 0 they follow from the step. */
  decimalNumbers?: number;
  /** Whether the number is rounded down. */
  rounding?: boolean;
  isMixStyle?: boolean;
  /** The marks, whose keys are their values. */
  marks?: Record<number, unknown>;
  isVertical?: boolean;
  /** Whether there is a number field, as by default. */
  supportInputChange?: boolean;
  /** A suffix that is fixed at the right end, in place of `suffix`. */
  formatter?: ReactNode;
  style?: CSSProperties;
}

const DEFAULT_MAX = 100;
const DEFAULT_INPUT_WIDTH_PX = 60;
const MARGIN_PX = 18;
const MARGIN_WITH_UNIT_PX = 35;

/** The slider of the attribute panels, with a title, a number field and a reset. */
export function SliderWithTitle(props: SliderWithTitleProps) {
  const { title, children, fadersKnobsConfig, showReset, defaultValue, onResetItem, ...untitled } = props;
  const {
    titleTips,
    showTitleTips,
    titlePosition = 'top',
    value,
    min = 0,
    max = DEFAULT_MAX,
    totalMax = DEFAULT_MAX,
    step = 1,
    inputNumWidth = DEFAULT_INPUT_WIDTH_PX,
    decimalNumbers,
    rounding,
    gradientType = 'white',
    isMixStyle,
    marks,
    isVertical,
    supportInputChange = true,
    formatter,
    style,
    className,
    ...rest
  } = untitled;
  const isPc = useKitSetting('platform') === 'pc';
  const titleId = useId();
  const precision = decimalNumbers || precisionFromStep(step);
  // The field is as wide as the longest number of the range, so that it neither cuts one off nor changes its width.
  const characters = Math.max(min.toFixed(precision).length, max.toFixed(precision).length);
  const marginPx = formatter || rest.suffix ? MARGIN_WITH_UNIT_PX : MARGIN_PX;
  const inputWidth = `max(${inputNumWidth}px, ${characters}ch + ${marginPx}px)`;

  return (
    <div className={joinClasses('slider-combine', className)} style={style}>
      <SliderWithInput
        ariaLabelledByForHandle={title ? titleId : undefined}
        {...rest}
        titlePosition={titlePosition}
        min={min}
        max={max}
        totalMax={totalMax}
        step={step}
        gradientType={gradientType}
        {...(formatter ? { suffix: formatter, fixedSuffix: true } : {})}
        label={<TitleRow {...props} titleId={titleId} />}
        value={clamp(value ?? 0, min, max || DEFAULT_MAX)}
        mixed={isMixStyle}
        precision={precision}
        precisionType={rounding ? PrecisionType.floor : PrecisionType.round}
        size={isPc ? 'small' : 'middle'}
        controlsPosition={isPc ? rest.controlsPosition : 'side'}
        marks={marks && Object.keys(marks).map(Number)}
        vertical={isVertical}
        hideInput={!supportInputChange}
        inputStyle={{ ...rest.inputStyle, width: inputWidth }}
        tooltip={{ open: false }}
      />
    </div>
  );
}

function TitleRow(props: SliderWithTitleProps & { titleId: string }) {
  const { title, titleId, fadersKnobsConfig, disabled, defaultValue = 0, titleTips = '' } = props;
  const message = useKitMessage();

  function reset() {
    if (props.onResetItem) props.onResetItem();
    else props.onChange?.(defaultValue);
  }

  return (
    <div className={joinClasses('title', props.scale && 'scale')}>
      {props.children}
      {fadersKnobsConfig && <FaderKnobBadge {...fadersKnobsConfig} />}
      <span id={titleId} className="fenn-slider-title" title={typeof title === 'string' ? title : undefined}>
        {title}
      </span>
      {props.showReset && <TitleReset titleId={titleId} disabled={disabled} onReset={reset} />}
      {props.showTitleTips && !props.showReset && (
        <Tooltip title={message(titleTips)} placement="right" trigger={['hover', 'focus']}>
          <button type="button" className="fenn-slider-tool fenn-slider-tip" aria-label={message(titleTips)}>
            <KitIcon type="icon-a-Vectorweihu" className="base-disabled-icon icon vesko-iconfont icon-a-Vectorweihu" />
          </button>
        </Tooltip>
      )}
    </div>
  );
}
