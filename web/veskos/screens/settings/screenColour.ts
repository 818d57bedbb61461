// The colours that a screen sends on all of its outputs, and how it shows HDR pictures. A connector can only carry so
// much, so the devices are asked before a colour changes.
import type { Field } from '../../../kit/form/section';
import {
  putScreenColorDepth,
  putScreenColorDynamicRange,
  putScreenColorGamut,
  putScreenColorSpace,
  putScreenHdr,
} from '../../api/endpoints/screenOutput';
import {
  type ColourField,
  type ColourFieldState,
  getColourFieldState,
  listColourOptions,
} from '../../device/capabilities/colourFeatures';
import { describeScreen, section } from '../../device/settings/section';
import { DynamicRangeMode } from '../../foundation/enums/colour';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { ScreenType } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import type { HdrSettings, PresetAndActual } from '../../foundation/types/signalColour';
import { areOutputsMixed } from '../colour/outputDifferences';
import { findOutputsObstacle } from '../model/memberShares';
import { type ScreenShare, screenSetting } from '../model/screenSetting';
import { useScreenStore } from '../stores/screenStore';
import { isScreenColourCarried } from '../timing/screenBandwidth';

type ColourRow = Field<ScreenShare, PresetAndActual<number>, MessageId>;
type HdrField = Field<ScreenShare, HdrSettings, MessageId>;

const { HDR10, HLG, SDR, fromInput } = DynamicRangeMode;

export const isHdrDynamicRange = (range: number) => range === HDR10 || range === HLG;

/** What the first output of a device's share can be set to. */
export function getScreenColourState(
  field: ColourField,
  { sn, type, mosaic }: ScreenShare,
): ColourFieldState | undefined {
  const [output] = mosaic.outputs;
  const target = type === ScreenType.AUX ? 'auxScreen' : 'screen';
  return output && getColourFieldState(field, { sn, interfaceId: output.interfaceId }, target);
}

/** Withholds a colour that an output cannot carry, which the operator is then told. */
async function isCarried(tag: Exclude<ColourField, 'colorGamut'>, guid: string, value: number): Promise<boolean> {
  const screen = useScreenStore.getState().allScreen.find((one) => one.guid === guid);
  if (!screen || (tag === 'dynamicRange' && !isHdrDynamicRange(value))) return true;
  return isScreenColourCarried(screen, { tag, value });
}

const OPTIONS = {
  serves: 'screen',
  tag: DeviceReportTag.screenColorTag,
  pace: 'end',
  findObstacle: findOutputsObstacle,
} as const;

/** Without a description nothing is known, and the rows say so. */
const feature = (share: ScreenShare) => describeScreen(share, 'Features');

const colourField = (field: ColourField, labelId: MessageId): ColourRow[] => [
  {
    ...{ kind: 'select', path: 'preset', labelId },
    isOffered: (_, share) => getScreenColourState(field, share)?.isSupport ?? true,
    options: (share) => listColourOptions(field, getScreenColourState(field, share)),
    isMixed: (_, share) => areOutputsMixed(field, share),
    findObstacle: (_, share) =>
      getScreenColourState(field, share)?.isEditable === false ? 'colour-fixed-by-card' : undefined,
    // Until the devices say what has come of it.
    complete: (value) => (value.preset === fromInput ? value : { ...value, actual: value.preset }),
  },
];

export const colorSpaceSection = section({
  titleId: 'device-attribute-sampling',
  setting: screenSetting('colorSpace', {
    ...OPTIONS,
    check: async ([entry]) => !entry || isCarried('colorSpace', entry.guid, entry.colorSpace.preset),
    send: ([{ guid, screenId, colorSpace }], _seq, device) =>
      putScreenColorSpace([{ screenId, colorSpace: { preset: colorSpace.preset } }], guid, device),
  }),
  feature,
  fields: colourField('colorSpace', 'device-attribute-sampling'),
});

export const colorDepthSection = section({
  titleId: 'device-attribute-bitDepth',
  setting: screenSetting('colorDepth', {
    ...OPTIONS,
    check: async ([entry]) => !entry || isCarried('colorDepth', entry.guid, entry.colorDepth.preset),
    send: ([{ guid, screenId, colorDepth }], _seq, device) =>
      putScreenColorDepth([{ screenId, colorDepth: { preset: colorDepth.preset } }], guid, device),
  }),
  feature,
  fields: colourField('colorDepth', 'device-attribute-bitDepth'),
});

export const dynamicRangeSection = section({
  titleId: 'device-attribute-dynamicRange',
  setting: screenSetting('dynamicRange', {
    ...OPTIONS,
    check: async ([entry]) => !entry || isCarried('dynamicRange', entry.guid, entry.dynamicRange.preset),
    send: ([{ guid, screenId, dynamicRange }], _seq, device) =>
      putScreenColorDynamicRange([{ screenId, colorDynamicRange: { preset: dynamicRange.preset } }], guid, device),
  }),
  feature,
  fields: colourField('dynamicRange', 'device-attribute-dynamicRange'),
});

export const colorGamutSection = section({
  titleId: 'device-attribute-colorGamut',
  setting: screenSetting('colorGamut', {
    ...OPTIONS,
    send: ([{ guid, screenId, colorGamut }], _seq, device) =>
      putScreenColorGamut([{ screenId, colorGamut: { preset: colorGamut.preset } }], guid, device),
  }),
  feature,
  fields: colourField('colorGamut', 'device-attribute-colorGamut'),
});

interface HdrFieldSupport {
  toneMapping: boolean;
  maxCll: boolean;
  peakLuminance: boolean;
  gamma: boolean;
}

/** The dynamic range in force. */
const rangeOf = ({ dynamicRange: { preset, actual } }: ScreenShare) => (preset === fromInput ? actual : preset);

/** Gives the fields that belong to the dynamic range in force, as far as the device has them. */
export function getHdrFieldSupport(share: ScreenShare): HdrFieldSupport {
  const range = rangeOf(share);
  const supports = (path: string) => Boolean(describeScreen(share, `Features.DynamicRange.${path}`)?.number('Support'));
  const isMapped = Boolean(share.hdr.hdr10.toneMapping);
  const ofToneMapping = (isOn: boolean, name: string) => {
    const element = describeScreen(share, 'Features.DynamicRange.HDR.HDR10.ToneMapping');
    // The element lists what there is with and without tone mapping.
    const places = [0, 1].map((at) => element?.child(`ToneMappingValue[${at}]`));
    return Boolean(places.find((place) => Boolean(place?.number('Value')) === isOn)?.number(`${name}.Support`));
  };
  return {
    toneMapping: range === HDR10 && supports('HDR.HDR10.ToneMapping'),
    maxCll: range === HDR10 && !isMapped && ofToneMapping(false, 'MaxCLL'),
    peakLuminance:
      range === HDR10
        ? isMapped && ofToneMapping(true, 'PeakLuminance')
        : range === HLG && supports('HLG.PeakLuminance'),
    gamma: range === SDR && supports('SDR.Gamma'),
  };
}

const NITS = { min: 100, max: 10_000, step: 1 };
const inNits = { toShown: (nits: number) => nits, toStored: (nits: number) => nits, suffix: 'nit' };

/**
 * Gives HDR values as they are after a change. While tone mapping is on, the device works out the light level of HDR10
 * pictures, so that keeps its value.
 */
export const applyHdrAttribute = (next: HdrSettings, before: HdrSettings): HdrSettings =>
  next.hdr10.toneMapping ? { ...next, hdr10: { ...next.hdr10, maxcll: before.hdr10.maxcll } } : next;

const hdrFields: readonly HdrField[] = [
  {
    ...{ kind: 'switch', path: 'hdr10.toneMapping', labelId: 'colour-tone-mapping' },
    isOffered: (_, share) => getHdrFieldSupport(share).toneMapping,
  },
  {
    ...{ kind: 'slider', path: 'hdr10.maxcll.presetMaxcll', labelId: 'device-attribute-maxLight' },
    isOffered: (_, share) => getHdrFieldSupport(share).maxCll,
    range: () => NITS,
    unit: inNits,
    complete: (next, { hdr }) => applyHdrAttribute(next, hdr),
  },
  {
    ...{ kind: 'slider', path: 'hdr10.peakLuminance', labelId: 'attr-peak-luminance' },
    isOffered: (_, share) => rangeOf(share) === HDR10 && getHdrFieldSupport(share).peakLuminance,
    range: () => NITS,
    unit: inNits,
  },
  {
    ...{ kind: 'slider', path: 'hlg.peakLuminance', labelId: 'attr-peak-luminance' },
    isOffered: (_, share) => rangeOf(share) === HLG && getHdrFieldSupport(share).peakLuminance,
    range: () => NITS,
    unit: inNits,
  },
  {
    ...{ kind: 'slider', path: 'sdr.gamma', labelId: 'led-screen-gamma-title' },
    isOffered: (_, share) => getHdrFieldSupport(share).gamma,
    range: () => ({ min: 1, max: 4, step: 0.1 }),
  },
];

/** Each value lies in the part of the record that belongs to its dynamic range, and no change touches the other parts. */
export const hdrSection = section({
  titleId: 'device-attribute-dynamicRange',
  setting: screenSetting('hdr', {
    ...{ serves: 'screen', tag: DeviceReportTag.screenColorTag, findObstacle: findOutputsObstacle },
    send: ([{ guid, screenId, hdr }], seq, device) => putScreenHdr([{ screenId, hdr }], guid, seq, device),
  }),
  feature,
  fields: hdrFields,
});
