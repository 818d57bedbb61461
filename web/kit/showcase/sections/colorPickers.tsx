import { useState } from 'react';
import { KitButton } from '../../controls/buttonAndCollapse';
import { KitColorPicker, type KitColorPickerProps } from '../../controls/colorPicker';
import { SIZES } from '../choices';
import { Shelf, Specimen, useReports } from '../Specimen';

type Look = Omit<KitColorPickerProps, 'valueType' | 'onChange' | 'onChangeComplete'>;

const PICKERS: Record<string, Look> = {
  colour: { value: '#1677FF' },
  translucent: { value: '#FA8C1680' },
  'no fill': { value: '#00000000' },
  'mixed colour': { isMix: true },
  'no alpha, wide': { value: '#52C41A', disableAlpha: true, pickerStyle: { width: 96 } },
  'dropper mark': { value: '#722ED1', isShowDropper: true },
  'eye dropper': {
    value: '#F5222D',
    hasEyeDropper: true,
    onOpenColorPicker: (onPicked) => onPicked({ R: 0, G: 177, B: 64 }),
  },
  'own trigger': { children: <KitButton>Border colour</KitButton> },
  'colour, off': { value: '#1677FF', disabled: true, hasEyeDropper: true },
  ...Object.fromEntries(SIZES.map((size) => [`${size} colour`, { size, value: '#FAAD14' }])),
};

export default function ColorPickers() {
  return (
    <Shelf title="Colour picker">
      {Object.entries(PICKERS).map(([label, look]) => (
        <OwnedColor key={label} label={label} {...look} />
      ))}
    </Shelf>
  );
}

function OwnedColor({ label, ...look }: Look & { label: string }) {
  const [report, output] = useReports();
  const [held, setHeld] = useState({ value: look.value, isMix: look.isMix });
  return (
    <Specimen label={label} widthPx={160}>
      <KitColorPicker
        {...look}
        {...held}
        valueType="hex"
        onChange={(value) => setHeld({ value, isMix: false })}
        onChangeComplete={report}
      />
      {output}
    </Specimen>
  );
}
