/*
 * Draws a number field with its unit, its step buttons and its marks for state. The properties are
 * first split three ways: behaviour and rules feed the hook that holds the entry, and look goes to
 * the markup. Step buttons and the wheel share the hook's `step`, while the input's own events go
 * through its handlers. What is shown, marked and told to screen readers is then worked out afresh
 * from the entry at each render.
 */
import { type CSSProperties, useRef } from 'react';
import { useKitSize } from '../../config/componentConfig';
import { useKitMessage } from '../../config/useKitMessage';
import type { KitIconName } from '../iconFont';
import { joinClasses } from '../joinClasses';
import { displayText } from './numberEntry';
import { type KitInputNumberProps, splitNumberProps } from './numberInputProps';
import { StepButton } from './StepButton';
import { isStepBlocked, PressDirection } from './stepNumber';
import { useNumberField } from './useNumberField';
import { useWheelSteps } from './useWheelSteps';
import '../fieldFrame.css';
import './numberInput.css';

const CLASS = 'fenn-base-input-number';
/**
 * Stands in only when no style is given at all. A style with nothing but a height replaces it
 * whole, and the minimum width is gone.
 */
const DEFAULT_STYLE: CSSProperties = { minWidth: 120 };

export function KitInputNumber(props: KitInputNumberProps) {
  const { behaviour, rules, look } = splitNumberProps(props, useKitMessage()('input-number-mix-text'));
  const {
    id,
    className,
    style: { width, height, ...outerStyle } = DEFAULT_STYLE,
    size: ownSize,
    status = 'normal',
    readonly = false,
    placeholder = '',
    controls = true,
    controlsPosition,
    prefix,
    suffix,
    fixedSuffix = true,
    showInputBorder = true,
    'aria-label': label,
    'aria-labelledby': labelledBy,
    'aria-describedby': describedBy,
    ...outerProps
  } = look;
  const size = useKitSize(ownSize);
  const { entry, step, isDisabled, fieldHandlers } = useNumberField(behaviour, rules);
  const containerRef = useRef<HTMLLabelElement>(null);
  useWheelSteps(containerRef, entry.expression.expressionStr === '', step);

  const shown = displayText(entry, rules);
  const isPending = !entry.expression.hasCalcResult;
  // `Number('')` would be 0, which a minimum of 10 would mark as out of range. NaN fails both
  // comparisons below and is left out of `aria-valuenow`.
  const number = entry.text === '' ? Number.NaN : Number(entry.text);
  // While a number is being typed, the next digit may bring it into its range.
  const isSettled = !entry.isTyped && shown === entry.text;
  // The limits themselves are allowed. A text shown differently from the entry's own, such as that
  // of mixed values, is not judged.
  const isOutOfRange = isSettled && (number < rules.min || number > rules.max);
  const hasSideButtons = controls && controlsPosition === 'side';
  // A full width is set on the outer element and the label gets 0. Any other width goes to the
  // label.
  const isFullWidth = width === '100%';
  // React adds no unit to a custom property, so a height of 20 has to become "20px" here. Text is
  // passed on unchanged.
  const fieldHeight = typeof height === 'number' ? `${height}px` : height;

  // Serves both layouts. A finished press reports `onBlur` with the new value, even if the field
  // never had the focus.
  const drawStepButton = (direction: PressDirection, icon: KitIconName) => (
    <StepButton
      direction={direction}
      icon={icon}
      isBlocked={Boolean(behaviour.disabled) || isStepBlocked(entry, direction, rules)}
      onStep={(isShift) => step(direction, isShift)}
      onStepped={(value) => behaviour.onBlur?.(value)}
    />
  );

  // The input stops its own mouse presses from reaching the label, whose `preventDefault` would
  // otherwise keep a click from focusing the field. While the entry is mixed the arrows disappear,
  // but side buttons stay.
  return (
    <div
      {...outerProps}
      data-size={size}
      data-status={status}
      style={{ ...outerStyle, width: isFullWidth ? width : undefined, '--field-height': fieldHeight } as CSSProperties}
      className={joinClasses(
        CLASS,
        'fenn-field-frame',
        `${CLASS}-${size}`,
        status !== 'normal' && `${CLASS}-${status}`,
        controls && 'has-controls',
        !showInputBorder && 'no-border',
        hasSideButtons && `${CLASS}-side`,
        entry.isMixed && `${CLASS}-mixed`,
        readonly && `${CLASS}-readonly`,
        behaviour.disabled && `${CLASS}-disabled`,
        isOutOfRange && `${CLASS}-out-of-range`,
        (fixedSuffix || isPending) && `${CLASS}-fixed-suffix`,
        className,
      )}
    >
      {hasSideButtons && drawStepButton(PressDirection.zoomOut, 'icon-subtract-line')}
      <label
        ref={containerRef}
        className="fenn-number-container"
        style={{ width: isFullWidth ? 0 : width }}
        // The unit does not take the focus. Otherwise a press on it would leave the field, and so commit it.
        onMouseDown={(event) => event.preventDefault()}
      >
        {prefix ? <span className="fenn-number-prefix">{prefix}</span> : null}
        <span className="fenn-number-content">
          <span aria-hidden>{(isPending ? entry.text : shown) || (fixedSuffix ? '' : placeholder)}</span>
          <input
            {...fieldHandlers}
            id={id || undefined}
            role="spinbutton"
            aria-label={label}
            aria-labelledby={labelledBy}
            aria-describedby={describedBy}
            aria-valuemin={finite(rules.min)}
            aria-valuemax={finite(rules.max)}
            aria-valuenow={finite(number)}
            aria-valuetext={shown === entry.text ? undefined : shown}
            aria-invalid={status === 'error' || undefined}
            value={shown}
            placeholder={placeholder}
            maxLength={rules.isExpression ? undefined : rules.maxLength}
            autoComplete="off"
            spellCheck={false}
            readOnly={readonly}
            disabled={isDisabled}
            onMouseDown={(event) => event.stopPropagation()}
          />
        </span>
        {suffix && !entry.isMixed && !isPending ? <span className="fenn-number-suffix">{suffix}</span> : null}
      </label>
      {hasSideButtons && drawStepButton(PressDirection.zoomIn, 'icon-add-line')}
      {controls && !hasSideButtons && (
        <span className="fenn-number-arrows">
          {!entry.isMixed && drawStepButton(PressDirection.zoomIn, 'icon-arrow-up-s-line')}
          {!entry.isMixed && drawStepButton(PressDirection.zoomOut, 'icon-arrow-down-s-line')}
        </span>
      )}
    </div>
  );
}

/**
 * React leaves out an attribute that is undefined, so a limit of Infinity or an empty field tells
 * screen readers nothing, rather than "Infinity" or "NaN".
 */
const finite = (value: number) => (Number.isFinite(value) ? value : undefined);
