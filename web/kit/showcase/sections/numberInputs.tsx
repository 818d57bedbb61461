import { useState } from 'react';
import { KitInputNumber, type KitInputNumberProps } from '../../controls/numberInput';
import { NumberStepper } from '../../controls/numberStepper';
import { SIZES } from '../choices';
import { Shelf, Specimen, useReports } from '../Specimen';

const FIELDS: Record<string, KitInputNumberProps> = {
  position: { value: 240, prefix: 'X', suffix: 'px' },
  'from 10 to 100': { value: 50, min: 10, max: 100, suffix: '%' },
  'two decimals': { value: 59.94, min: 0, precision: 2, suffix: 'Hz' },
  expression: { value: 1920, isExpression: true, suffix: 'px' },
  loop: { value: 359, min: 0, max: 360, loop: true, suffix: '°', fixedSuffix: false },
  'side buttons': { value: 0, min: 0, controlsPosition: 'side', suffix: 'ms', style: { width: 80 } },
  'mixed number': { mixed: true, max: 100, suffix: '%' },
  'mixed, side buttons': { mixed: true, controlsPosition: 'side', style: { width: 80 } },
  unset: { value: 0, min: 0, isShowTxt: true },
  'may be empty': { value: '', allowClear: true, placeholder: 'Automatic' },
  'no buttons': { value: 1080, controls: false, prefix: 'H', suffix: 'px' },
  'no border': { value: 12, showInputBorder: false },
  'read only': { value: 8, readonly: true },
  warning: { value: 7680, status: 'warning', suffix: 'px' },
  error: { value: 16384, status: 'error', suffix: 'px' },
  'number, off': { value: 50, disabled: true, prefix: 'W', suffix: 'px' },
};

const STEPPERS: Record<string, KitInputNumberProps> = {
  stepper: {},
  tenths: { value: 2.5, step: 0.1, suffix: 's' },
  'full width': { value: 40, style: { width: '100%' }, suffix: '%' },
  'mixed stepper': { mixed: true },
  'stepper, off': { disabled: true },
};

export default function NumberInputs() {
  return (
    <>
      <Shelf title="Number field">
        {Object.entries(FIELDS).map(([label, props]) => (
          <OwnedNumber key={label} label={label} Field={KitInputNumber} {...props} />
        ))}
      </Shelf>
      <Shelf title="Sizes">
        {SIZES.map((size) => (
          <OwnedNumber key={size} label={`${size} number`} Field={KitInputNumber} size={size} value={70} suffix="%" />
        ))}
      </Shelf>
      <Shelf title="Stepper of the panels">
        {Object.entries(STEPPERS).map(([label, props]) => (
          <OwnedNumber key={label} label={label} Field={NumberStepper} {...props} />
        ))}
      </Shelf>
    </>
  );
}

/** A number field that gets every change back, as in a panel. */
function OwnedNumber({ label, Field, ...props }: KitInputNumberProps & { label: string; Field: typeof NumberStepper }) {
  const [report, output] = useReports();
  const [held, setHeld] = useState({ value: props.value, mixed: props.mixed });
  return (
    <Specimen label={label} widthPx={200}>
      <Field
        {...props}
        {...held}
        aria-label={label}
        onChange={(value) => setHeld({ value, mixed: false })}
        onComplete={(value) => report(String(value))}
      />
      {output}
    </Specimen>
  );
}
