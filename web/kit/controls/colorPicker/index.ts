export { type ColorEntry, ColorHistory, SolidColorHistory } from './colorHistory';
export { type ColorResult, type Rgba, type RgbaValue, readColor, toHex } from './colorValue';
export { KitColorPicker, type KitColorPickerProps } from './KitColorPicker';
export { type OpaqueColor, OpaqueColorPicker } from './OpaqueColorPicker';
export { NO_FILL_DETAIL } from './usePickedColor';
