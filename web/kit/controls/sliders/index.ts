export { SliderWithInput, type SliderWithInputProps } from './SliderWithInput';
export { SliderWithTitle, type SliderWithTitleProps } from './SliderWithTitle';
export { TitleReset } from './TitleReset';
