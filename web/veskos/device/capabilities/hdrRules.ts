// What depends on a high dynamic range: which gamuts go with it, and which of its values can be set.
import type { FeatureElement, Option } from '../../../kit/form/section';
import { ColorDepth, ColorGamut, ColorSpace, DynamicRangeMode } from '../../foundation/enums/colour';
import type { MessageId } from '../../foundation/messages/lookup';
import type { HdrSettings, PresetAndActual } from '../../foundation/types/signalColour';
import type { ColorOptionTarget } from './colourFeatures';

const { HDR10, HLG, SDR, fromInput } = DynamicRangeMode;

type Range = PresetAndActual<number>;

export const isHdrDynamicRange = (range: number) => range === HDR10 || range === HLG;

/** The dynamic range in force. */
export const getActualRange = ({ preset, actual }: Range) => (preset === fromInput ? actual : preset);

/** Whether a connector has an HDR picture. The setting for an input's source counts more than its signal. */
export function isHdrInEffect(range: Range, initial?: { dynamicRange: number }): boolean {
  if (!initial) return isHdrDynamicRange(getActualRange(range));
  return isHdrDynamicRange(initial.dynamicRange === fromInput ? range.actual : initial.dynamicRange);
}

export interface GamutQuestion {
  dynamicRange: Range;
  /** The setting for the source of an input. Only if it says to believe the source, the input's own range counts. */
  hdrOverrides?: { dynamicRange: number };
  colorSpace: Range;
  colorDepth: Range;
  colorGamut: Range;
}

const hasHdr = ({ dynamicRange, hdrOverrides }: GamutQuestion) =>
  isHdrInEffect(dynamicRange, hdrOverrides?.dynamicRange === fromInput ? undefined : hdrOverrides);

const isSubsampled = ({ colorSpace: { preset } }: GamutQuestion) =>
  preset >= ColorSpace.YCbCr422 && preset <= ColorSpace.YCbCr420;

export function isGamutOptionDisabled(gamut: number, colours: GamutQuestion, target: ColorOptionTarget): boolean {
  const isHdr = hasHdr(colours);
  const takesRec2020 =
    target === 'input' &&
    colours.colorDepth.preset === ColorDepth.bit10 &&
    colours.colorGamut.preset === ColorGamut.Rec2020;
  return (
    // Rec.709 is too small for HDR pictures.
    (isHdr && (gamut === ColorGamut.Rec709 || (takesRec2020 && gamut !== ColorGamut.Rec2020))) ||
    (isSubsampled(colours) && gamut === ColorGamut.DCIP3)
  );
}

/** Says why gamuts cannot be chosen now, for each that cannot. */
export const explainGamuts = (
  options: readonly Option<MessageId>[],
  colours: GamutQuestion,
  target: ColorOptionTarget,
): readonly Option<MessageId>[] => {
  const isDisabled = ({ value }: Option<MessageId>) => isGamutOptionDisabled(Number(value), colours, target);
  // Outputs have no gamut to take over.
  const canFollow = options.some((option) => Number(option.value) === ColorGamut.fromInput && !isDisabled(option));
  const hint = canFollow ? 'color-gamut-tooltip' : 'colour-gamut-hdr';
  return options.map((option) =>
    isDisabled(option) ? { ...option, obstacle: hasHdr(colours) ? hint : 'colour-gamut-sampling' } : option,
  );
};

export interface HdrFieldSupport {
  toneMapping: boolean;
  maxCll: boolean;
  peakLuminance: boolean;
  gamma: boolean;
}

/**
 * Gives the values that belong to a dynamic range, as far as the description has them. It lists them in an element for
 * HDR and in one for SDR.
 */
export function readHdrFieldSupport(
  range: number,
  { hdr10 }: HdrSettings,
  { hdr, sdr }: Record<'hdr' | 'sdr', FeatureElement | undefined>,
): HdrFieldSupport {
  const supports = (element: FeatureElement | undefined, path: string) => Boolean(element?.number(`${path}.Support`));
  const isMapped = Boolean(hdr10.toneMapping);
  // The element lists the values with and without tone mapping.
  const places = [0, 1].map((at) => hdr?.child(`HDR10.ToneMapping.ToneMappingValue[${at}]`));
  const ofToneMapping = (isOn: boolean) => places.find((place) => Boolean(place?.number('Value')) === isOn);
  return {
    toneMapping: range === HDR10 && supports(hdr, 'HDR10.ToneMapping'),
    maxCll: range === HDR10 && !isMapped && supports(ofToneMapping(false), 'MaxCLL'),
    peakLuminance:
      range === HDR10
        ? isMapped && supports(ofToneMapping(true), 'PeakLuminance')
        : range === HLG && supports(hdr, 'HLG.PeakLuminance'),
    gamma: range === SDR && supports(sdr, 'Gamma'),
  };
}
