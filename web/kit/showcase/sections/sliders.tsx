/*
 * Shows the sliders of the kit in their variants. `TITLED` lists the props of each titled slider
 * by its label, and `OwnedSlider` acts as the owner that such a slider needs: it holds the value,
 * passes it back in, and reports the value once a change is finished. The two sliders with a
 * number field get fixed values and no handler.
 */
import { useState } from 'react';
import { SliderWithInput, SliderWithTitle, type SliderWithTitleProps } from '../../controls/sliders';
import { Shelf, Specimen, useReports } from '../Specimen';

/**
 * The props are starting values, and `OwnedSlider` takes over `value` and `isMixStyle` from them.
 * The knob and fader indexes count from zero: index 1 is knob 2 and index 7 is fader 8.
 */
const TITLED: Record<string, SliderWithTitleProps> = {
  'with reset': { title: 'Opacity', value: 70, suffix: '%', showReset: true, defaultValue: 100 },
  'on knob 2, which moves': {
    title: 'Brightness',
    value: 60,
    fadersKnobsConfig: { unique: 'brightness', type: 1, index: 1, isActive: true },
  },
  'on fader 8': {
    title: 'Width',
    value: 30,
    fadersKnobsConfig: { unique: 'width', type: 2, index: 7, isActive: false },
  },
  'snapping marks': { title: 'Contrast', value: 20, marks: { 0: '', 50: '', 100: '' }, adsorptionValue: 5 },
  'ticks and a tip': {
    title: 'Gamma',
    value: 2.2,
    min: 1,
    max: 4,
    step: 0.2,
    scale: true,
    showTitleTips: true,
    titleTips: 'Applies to all outputs of the screen.',
  },
  'blocked ends': { title: 'Brightness', value: 50, min: 20, max: 80, showDisabledAreas: true, suffix: '%' },
  'mixed slider': { title: 'Border width', value: 4, isMixStyle: true, suffix: 'px' },
  gradient: { title: 'Red gain', value: 60, gradientType: 'red', sliderTrackIsTransparent: true },
  'title at the left': { title: 'Hue', value: -30, min: -180, max: 180, titlePosition: 'left', suffix: '°' },
  'no field': { title: 'Volume of all sources of the selected screen', value: 35, supportInputChange: false },
  'slider, off': { title: 'Opacity', value: 70, suffix: '%', showReset: true, disabled: true },
  vertical: { title: 'Level', value: 60, isVertical: true, step: 10, scale: true, marks: { 50: '' } },
};

export default function Sliders() {
  return (
    <>
      <Shelf title="Slider of the panels">
        {Object.entries(TITLED).map(([label, props]) => (
          <OwnedSlider key={label} label={label} {...props} />
        ))}
      </Shelf>
      <Shelf title="Slider with number field">
        <Specimen label="columns" widthPx={420}>
          <SliderWithInput label="Zoom" span={[4, 13, 7]} value={40} max={100} inputStyle={{ width: '100%' }} />
        </Specimen>
        <Specimen label="labelled marks, longer track" widthPx={420}>
          <SliderWithInput
            ariaLabelForHandle="Gain"
            value={80}
            max={100}
            presetMax={120}
            marks={{ 0: '0', 50: '50', 100: '100' }}
            hideInput
            labelAfter="Gain"
          />
        </Specimen>
      </Shelf>
    </>
  );
}

function OwnedSlider({ label, ...props }: SliderWithTitleProps & { label: string }) {
  const [report, output] = useReports();
  // Only the first render reads the props here. Later the held pair counts, which is why it is
  // spread after `props` below; in the other order the slider would jump back to its first value.
  // A change also ends the mixed state: 'Border width' starts as mixed 4, and moving it to 7 holds
  // 7 with `isMixStyle` false.
  const [held, setHeld] = useState({ value: props.value, isMixStyle: props.isMixStyle });
  return (
    <Specimen label={label} widthPx={320}>
      <SliderWithTitle
        {...props}
        {...held}
        onChange={(value) => setHeld({ value, isMixStyle: false })}
        onAfterChange={(value) => report(String(value))}
      />
      {output}
    </Specimen>
  );
}
