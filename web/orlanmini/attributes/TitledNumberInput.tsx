import { type ReactNode, useId } from 'react';
import { clamp } from '../../common/clamp';
import { joinClasses } from '../../kit/controls/joinClasses';
import { NumberStepper, type NumberStepperProps } from '../../kit/controls/numberStepper';
import { TitleReset } from '../../kit/controls/sliders';
import { useTrailingCall } from '../../kit/controls/useTrailingCall';
import { usePageRuntime } from '../locale/PageRuntime';
import './titledNumberInput.css';

export interface TitledNumberInputProps extends Omit<NumberStepperProps, 'title' | 'value' | 'onChange'> {
  title?: ReactNode;
  titlePosition?: 'top' | 'left';
  value?: number;
  /** Called as soon as a number is complete. */
  onChange?(value: number): void;
  /** Called shortly after the last of several numbers. */
  onAfterChange?(value: number): void;
  showReset?: boolean;
  /** The value that a reset gives. */
  defaultValue?: number;
  isTransparent?: boolean;
  /** Whether the title has its other style. */
  scale?: boolean;
  /** What stands before the title. */
  children?: ReactNode;
}

const AFTER_CHANGE_WAIT_MS = 200;
const DISABLED_OPACITY = 0.35;

/** A number with its title. It reports only numbers within its range. */
export function TitledNumberInput(props: TitledNumberInputProps) {
  const { title, titlePosition = 'top', showReset, defaultValue = 0, isTransparent, scale, children, ...field } = props;
  const { onChange, onAfterChange, style, className, ...rest } = field;
  const { min = 0, max = 100, disabled } = field;
  const titleId = useId();
  const runtime = usePageRuntime();
  const afterChange = useTrailingCall(AFTER_CHANGE_WAIT_MS);

  return (
    <div
      className={joinClasses(
        'titled-number',
        runtime !== 'pc' && 'large',
        isTransparent && 'transparent',
        scale && 'scale',
        className,
      )}
      data-title={titlePosition}
      style={{ opacity: disabled ? DISABLED_OPACITY : 1, ...style }}
    >
      <div className="title">
        {children}
        <span id={titleId} className="ellipsis">
          {title}
        </span>
        {showReset && (
          <TitleReset
            titleId={titleId}
            disabled={disabled}
            onReset={() => {
              // A typed number is reported before the reset, which it would otherwise undo.
              afterChange.flush();
              onChange?.(defaultValue);
            }}
          />
        )}
      </div>
      <NumberStepper
        aria-labelledby={titleId}
        {...rest}
        min={min}
        max={max}
        style={{ width: '100%' }}
        onComplete={(typed) => {
          // A field that was only visited hands back its very value, which may lie beyond the range.
          const value = typed === field.value ? typed : clamp(typed, min, max);
          onChange?.(value);
          afterChange.schedule(() => onAfterChange?.(value));
        }}
      />
    </div>
  );
}
