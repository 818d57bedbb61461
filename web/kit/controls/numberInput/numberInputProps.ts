import type { CSSProperties, HTMLAttributes, ReactNode } from 'react';
import type { KitSize } from '../../config/componentConfig';
import type { TesterIdProps } from '../testerId';
import type { NumberRules, NumberValue } from './numberEntry';
import { PrecisionType } from './rounding';

/** Replaces the text that the field shows. */
export type TextSetter = (text: number | string) => void;

export interface NumberCallbacks {
  /** Called during the typing, at each step, at Enter and at the commit. An emptied field reports the empty text. */
  onChange?: (value: number | '', setText?: TextSetter) => void;
  /** Called at each step and at the commit. */
  onComplete?: (value: number) => void;
  onStep?: (value: number, setText: TextSetter) => void;
  /** Called at the commit and when a step button is let go. A cleared field reports no value. */
  onBlur?: (value?: number, setText?: TextSetter) => void;
  onFocus?: (hasFocus: boolean) => void;
  onPressEnter?: (value: number) => void;
  onPressEqual?: (value: number) => void;
  onContextAfter?: (committedText: string, setText: TextSetter) => void;
}

export interface NumberBehaviour extends NumberCallbacks {
  value?: NumberValue;
  /** Whether the field stands for several objects whose values differ. */
  mixed?: boolean;
  /** Whether typing reports nothing before the commit. It needs an `onBlur`. */
  useBlur?: boolean;
  disabled?: boolean;
}

export interface KitInputNumberProps
  extends NumberBehaviour,
    Partial<Omit<NumberRules, 'mixedText'>>,
    TesterIdProps,
    Omit<HTMLAttributes<HTMLDivElement>, keyof NumberCallbacks | 'prefix'> {
  /** This has no lasting effect: `value` replaces it before anything is drawn. */
  initValue?: string;
  /** Whether typing is refused. Steps still work. */
  readonly?: boolean;
  placeholder?: string;
  controls?: boolean;
  /** Where the step buttons are: "side" puts minus and plus around the field, in place of the column of arrows. */
  controlsPosition?: 'side';
  prefix?: ReactNode;
  suffix?: ReactNode;
  /** Whether the suffix stands at the end of the field, as by default. Otherwise it follows the number. */
  fixedSuffix?: boolean;
  size?: KitSize;
  status?: 'normal' | 'error' | 'warning';
  showInputBorder?: boolean;
  /** The style. Its width is that of the field without the step buttons; "100%" is that of the whole control. */
  style?: CSSProperties;
}

const DEFAULT_MAX_LENGTH = 10;

/** Sorts the many properties into the rules for the number, the field's dealings with its owner, and its look. */
export function splitNumberProps(props: KitInputNumberProps, mixedText: string) {
  const {
    min = -Infinity,
    max = Infinity,
    precision = 0,
    precisionType = PrecisionType.round,
    step,
    shiftStep,
    fitStep = false,
    loop = false,
    isExpression = false,
    isShowTxt = false,
    allowClear = false,
    maxLength = DEFAULT_MAX_LENGTH,
    ...unruled
  } = props;
  const { value, initValue, mixed, useBlur, disabled, onChange, onComplete, onStep, ...unvalued } = unruled;
  const { onBlur, onFocus, onPressEnter, onPressEqual, onContextAfter, ...look } = unvalued;

  const stepping = { min, max, precision, precisionType, step, shiftStep, fitStep, loop };
  const rules: NumberRules = { ...stepping, isExpression, isShowTxt, allowClear, maxLength, mixedText };
  const behaviour: NumberBehaviour = unruled;
  return { rules, behaviour, look };
}
