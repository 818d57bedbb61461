/*
 * Lists the choices for five colour settings, each as an enum value with the id of the message
 * that labels it. The tables hold no display text, so a label has to be looked up by its id. They
 * are plain constants that share one entry type and keep their choices in a fixed order.
 */
import { ColorDepth, ColorGamut, ColorRange, ColorSpace, DynamicRangeMode } from '../enums/colour';
import type { MessageId } from '../messages/lookup';

/**
 * `value` is a plain number, so the compiler does not notice when an option of one table is used
 * for another setting.
 */
export interface ColourOption {
  value: number;
  labelId: MessageId;
}

export const COLOR_SPACE_OPTIONS: readonly ColourOption[] = [
  { value: ColorSpace.RGB444, labelId: 'colour-space-rgb-444' },
  { value: ColorSpace.YCbCr444, labelId: 'colour-space-ycbcr-444' },
  { value: ColorSpace.YCbCr422, labelId: 'colour-space-ycbcr-422' },
  { value: ColorSpace.YCbCr420, labelId: 'colour-space-ycbcr-420' },
];

export const COLOR_DEPTH_OPTIONS: readonly ColourOption[] = [
  { value: ColorDepth.bit8, labelId: 'colour-depth-8' },
  { value: ColorDepth.bit10, labelId: 'colour-depth-10' },
  { value: ColorDepth.bit12, labelId: 'colour-depth-12' },
];

/**
 * `auto` has the same label id as the `fromInput` choices below, so changing that message changes
 * all three tables.
 */
export const COLOR_RANGE_OPTIONS: readonly ColourOption[] = [
  { value: ColorRange.limited, labelId: 'colour-range-limited' },
  { value: ColorRange.full, labelId: 'colour-range-full' },
  { value: ColorRange.auto, labelId: 'dynamic-range-from-input' },
];

export const DYNAMIC_RANGE_OPTIONS: readonly ColourOption[] = [
  { value: DynamicRangeMode.SDR, labelId: 'dynamic-range-sdr' },
  { value: DynamicRangeMode.HDR10, labelId: 'dynamic-range-hdr10' },
  { value: DynamicRangeMode.HLG, labelId: 'dynamic-range-hlg' },
  { value: DynamicRangeMode.fromInput, labelId: 'dynamic-range-from-input' },
];

/**
 * `Rec709` and `DCIP3D65` are message ids as well, although they look like finished text.
 */
export const COLOR_GAMUT_OPTIONS: readonly ColourOption[] = [
  { value: ColorGamut.Rec709, labelId: 'Rec709' },
  { value: ColorGamut.DCIP3, labelId: 'colour-gamut-dci-p3' },
  { value: ColorGamut.Rec2020, labelId: 'colour-gamut-rec-2020' },
  { value: ColorGamut.P3D65, labelId: 'DCIP3D65' },
  { value: ColorGamut.custom, labelId: 'device-attribute-custom' },
  { value: ColorGamut.fromInput, labelId: 'dynamic-range-from-input' },
];
