/*
 * Joins a slider and a number field that edit one value. `useSliderValue` holds the state they
 * share: both show `slider.current`, the slider reports through `slider.move` and
 * `slider.release`, and the field through `slider.commitNumber`. `SliderWithInput` sorts the props
 * by the element they belong to and lays out label, track and field. `Rail` then works out the
 * range and the colours of the track and hands what is left to the antd `Slider`.
 */
import { Slider, type SliderSingleProps } from 'antd';
import { type CSSProperties, type ReactNode, useEffect, useId, useRef } from 'react';
import { MIXED_VALUE_TEXT } from '../../locale/mixedValueText';
import { joinClasses } from '../joinClasses';
import { KitInputNumber, type KitInputNumberProps } from '../numberInput';
import type { TesterIdProps } from '../testerId';
import { paintDisabledAreas, tickCount } from './sliderRules';
import { steadyTouch } from './steadyTouch';
import { type SliderValueProps, useSliderValue } from './useSliderValue';
import './sliders.css';

/**
 * These go to the number field unchanged and are taken out before the rest reaches the slider.
 */
type NumberFieldProps = Pick<
  KitInputNumberProps,
  | 'id'
  | 'prefix'
  | 'suffix'
  | 'fixedSuffix'
  | 'isShowTxt'
  | 'fitStep'
  | 'precision'
  | 'precisionType'
  | 'controlsPosition'
  | 'size'
  | 'isExpression'
>;

/**
 * The omitted slider props are either declared anew here with a narrower or wider type, come from
 * `SliderValueProps`, or, like `styles` and `onChangeComplete`, are set by `Rail` itself.
 */
export interface SliderWithInputProps
  extends SliderValueProps,
    NumberFieldProps,
    TesterIdProps,
    Omit<SliderSingleProps, keyof SliderValueProps | 'marks' | 'step' | 'disabled' | 'styles' | 'onChangeComplete'> {
  step?: number;
  disabled?: boolean;
  /** Where the track ends, when it reaches beyond `max`. */
  presetMax?: number;
  /** The marks. A list gives marks without labels, to which the handle snaps. */
  marks?: readonly number[] | SliderSingleProps['marks'];
  /** Whether the track has a tick for each step. */
  scale?: boolean;
  /** Whether the track goes from `totalMin` to `totalMax`. What lies outside `min` and `max` is in `disabledColor`. */
  showDisabledAreas?: boolean;
  totalMin?: number;
  /**
   * Has no default: without it, or without `max`, `showDisabledAreas` has no effect.
   */
  totalMax?: number;
  disabledColor?: string;
  /** The class for the picture on the rail; see the style sheet. */
  gradientType?: string;
  trackColor?: string;
  needTrackBackImg?: boolean;
  sliderTrackIsTransparent?: boolean;
  label?: ReactNode;
  labelAfter?: ReactNode;
  titlePosition?: 'top' | 'left';
  /** The widths of label, slider and number field in twenty-fourths; 0 is as wide as needed. */
  span?: readonly [label: number, slider: number, input: number];
  /**
   * Hides only the field; its column stays when there is a `labelAfter`.
   */
  hideInput?: boolean;
  isShowArrow?: boolean;
  sliderStyle?: CSSProperties;
  inputStyle?: CSSProperties;
  sliderProps?: Omit<SliderSingleProps, 'value' | 'onChange' | 'onChangeComplete'>;
  sliderIdName?: string;
}

const GRID_COLUMNS = 24;
/**
 * Neither 0 nor the full 24 gets a width from `spanOf`, so this leaves all three columns to the
 * style sheet.
 */
const NO_SPANS = [0, GRID_COLUMNS, 0] as const;
const VERTICAL_HEIGHT = '212px';
const DEFAULT_TRACK_END = 100;
/** The label of a mark without one. The ready-made slider would drop an empty label with its mark. */
const BLANK_LABEL = ' ';

/**
 * Each destructuring peels off the props of one element, so that `railProps` can be spread further
 * down without carrying them along. A new prop that is not meant for the slider must be taken out
 * here or in `Rail`, or it ends up on the antd `Slider`.
 */
export function SliderWithInput(props: SliderWithInputProps) {
  const { value, mixed, adsorptionValue, onChange, onAfterChange, onInputChange, ...unvalued } = props;
  const { label, labelAfter, titlePosition, span, hideInput, sliderStyle, scale, ...unplaced } = unvalued;
  const { id, prefix, suffix, fixedSuffix, isShowTxt, fitStep, precision, precisionType, ...unnumbered } = unplaced;
  const { controlsPosition, size, isExpression, isShowArrow, inputStyle = {}, ...trackProps } = unnumbered;
  const { trackColor, needTrackBackImg = false, 'data-tester-id': testerId, ...railProps } = trackProps;
  const { min = 0, max, step, disabled, vertical } = props;

  const track = useRef<HTMLDivElement>(null);
  // What `steadyTouch` returns is handed to React as the cleanup, which runs before the effect is
  // set up again for another direction and on unmount.
  useEffect(() => (track.current ? steadyTouch(track.current, vertical ?? false) : undefined), [vertical]);

  const labelId = useId();
  // Only a list of marks is passed on here; marks given as an object count as none for the value
  // logic and are merely drawn.
  const slider = useSliderValue(props, isMarkList(props.marks) ? props.marks : []);
  // With a `titlePosition` any `span` is ignored, and the row is arranged through its `data-title`
  // attribute instead.
  const [labelSpan, sliderSpan, inputSpan] = titlePosition ? NO_SPANS : (span ?? NO_SPANS);
  // A name given by the caller comes first. The visible label names the handle only if there is no
  // `ariaLabelForHandle` either, and the number field below is named the same way.
  const labelledBy = props.ariaLabelledByForHandle ?? (label && !props.ariaLabelForHandle ? labelId : undefined);
  // An empty colour becomes undefined, so React leaves the variable out instead of setting it to
  // nothing.
  const variables = { '--trackColor': trackColor || undefined, '--needTrackBackImg': String(needTrackBackImg) };
  // Both ends get a tick: 0 to 10 in steps of 2 gives 10 / 2 + 1 = 6.
  const ticks = scale ? tickCount({ start: min, end: props.presetMax ?? max ?? 0 }, step) : 0;

  return (
    <div
      className="silder-input"
      style={{ height: vertical ? VERTICAL_HEIGHT : undefined, ...sliderStyle, ...variables } as CSSProperties}
    >
      <div className={joinClasses('fenn-slider-row', vertical && 'silder-input-vertical')} data-title={titlePosition}>
        {label && (
          <div
            id={labelId}
            className={joinClasses('fenn-slider-label', disabled && 'disabled')}
            {...spanOf(labelSpan)}
            {...slider.labelHandlers}
          >
            {label}
          </div>
        )}
        <div
          ref={track}
          className="fenn-slider-track"
          data-tester-id={testerId}
          {...spanOf(sliderSpan)}
          {...slider.trackHandlers}
        >
          <Rail {...railProps} ariaLabelledByForHandle={labelledBy} slider={slider} />
          {scale && (
            <div className="slider-combine-scale-icon">
              {[...Array(ticks).keys()].map((tick) => (
                <i key={tick} />
              ))}
            </div>
          )}
        </div>
        {(!hideInput || labelAfter) && (
          <div className="fenn-slider-input" {...spanOf(inputSpan)}>
            {labelAfter && <span className="label-after">{labelAfter}</span>}
            {!hideInput && (
              <KitInputNumber
                id={id}
                min={min}
                max={max}
                step={step}
                disabled={disabled}
                prefix={prefix}
                suffix={suffix}
                fixedSuffix={fixedSuffix}
                isShowTxt={isShowTxt}
                fitStep={fitStep}
                precision={precision}
                precisionType={precisionType}
                controlsPosition={controlsPosition}
                size={size}
                isExpression={isExpression}
                value={slider.current}
                mixed={slider.isMixedShown}
                controls={isShowArrow}
                style={inputStyle}
                aria-label={[props.ariaLabelForHandle].flat()[0]}
                aria-labelledby={[labelledBy].flat()[0]}
                data-tester-id={testerId && `input-num-${testerId}`}
                onComplete={slider.commitNumber}
              />
            )}
          </div>
        )}
      </div>
    </div>
  );
}

/**
 * Takes out the props that antd does not know, so that `frameworkProps` holds only what the
 * `Slider` may receive, such as `step`, `disabled` and `vertical`.
 */
function Rail({ slider, ...props }: SliderWithInputProps & { slider: ReturnType<typeof useSliderValue> }) {
  const { min = 0, max, presetMax, marks, sliderProps, sliderIdName, className, ...unranged } = props;
  const { showDisabledAreas, totalMin = 0, totalMax, disabledColor = 'var(--blocked)', ...unblocked } = unranged;
  const { gradientType = 'none', sliderTrackIsTransparent, ...frameworkProps } = unblocked;

  const hasDisabledAreas = showDisabledAreas && max && totalMax;
  // With disabled areas the `Slider` itself limits the handle only to the whole track, not to
  // `min` and `max`.
  const track = hasDisabledAreas
    ? { start: totalMin, end: totalMax }
    : { start: min, end: presetMax ?? max ?? DEFAULT_TRACK_END };
  const colors = { disabled: disabledColor, rail: 'var(--rail)', accent: 'var(--filled)' };
  // On a track of 0 to 200 with 40 to 160 allowed, the rail is blocked up to 20% and from 80%. The
  // filled part has a gradient along its own length, so at a value of 80 its blocked share is 40 /
  // 80 = 50%, which is why the current value is needed.
  const painted = hasDisabledAreas
    ? paintDisabledAreas(track, { start: min, end: max }, slider.current, colors, props.vertical ? 'top' : 'right')
    : undefined;
  const describe = (value?: number) => (slider.isMixedShown ? MIXED_VALUE_TEXT : String(value));

  // The order of the props decides who wins. `sliderProps` may replace `styles`, even the painted
  // ones, but not the range, value, marks or handlers set after it. Tooltip and class name are
  // merged, though the tooltip's formatter is always `describe`, so that tooltip and screen reader
  // give the same text for a mixed value.
  return (
    <Slider
      // The slider is made anew when its range is no longer empty. The handle would not find its place again.
      key={String(track.start === track.end)}
      styles={painted && { rail: { background: painted.rail }, track: { background: painted.track } }}
      {...frameworkProps}
      {...sliderProps}
      id={sliderIdName}
      min={track.start}
      max={track.end}
      value={slider.current}
      marks={isMarkList(marks) ? Object.fromEntries(marks.map((mark) => [mark, BLANK_LABEL])) : marks}
      tooltip={{ ...props.tooltip, ...sliderProps?.tooltip, formatter: describe }}
      ariaValueTextFormatterForHandle={describe}
      className={joinClasses(
        className,
        sliderProps?.className,
        gradientType,
        isMarkList(marks) && 'vertical-marks',
        slider.isMixedShown && 'slider-handel-mix-style',
        sliderTrackIsTransparent && 'slider-track-transparent',
      )}
      onChange={slider.move}
      onChangeComplete={slider.release}
    />
  );
}

/**
 * `Array.isArray` alone would not rule out a readonly list in the other branch, so the type is
 * stated here.
 */
const isMarkList = (marks: SliderWithInputProps['marks']): marks is readonly number[] => Array.isArray(marks);

/** The width of a column. One that spans the whole row takes what the others leave. */
function spanOf(span: number): { style?: CSSProperties } {
  // A span of 6 gives 6 / 24 = 25%. Such a column may shrink but not grow.
  return span > 0 && span < GRID_COLUMNS ? { style: { flex: `0 1 ${(span / GRID_COLUMNS) * 100}%` } } : {};
}
