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
import { lastingOn } from '../../api/stores/terms';
import {
  type ColourField,
  type ColourFieldState,
  getColourFieldState,
  listColourOptions,
} from '../../device/capabilities/colourFeatures';
import {
  explainGamuts,
  getActualRange,
  type HdrFieldSupport,
  isHdrDynamicRange,
  readHdrFieldSupport,
} from '../../device/capabilities/hdrRules';
import { createHdrFields } from '../../device/settings/hdrFields';
import { describeScreen, section } from '../../device/settings/section';
import { DynamicRangeMode } from '../../foundation/enums/colour';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { ScreenType } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import type { PresetAndActual } from '../../foundation/types/signalColour';
import { areOutputsMixed } from '../colour/outputDifferences';
import { findOutputsObstacle } from '../model/memberShares';
import { type ScreenShare, screenSetting } from '../model/screenSetting';
import { readScreen } from '../stores/screenStore';
import { mayRecolour } from '../timing/mayInterrupt';
import { isScreenColourCarried } from '../timing/screenBandwidth';

type ColourRow = Field<ScreenShare, PresetAndActual<number>, MessageId>;

const { fromInput } = DynamicRangeMode;

const targetOf = ({ type }: Pick<ScreenShare, 'type'>) => (type === ScreenType.AUX ? 'auxScreen' : 'screen');

/** What the first output of a device's share can be set to. */
export function getScreenColourState(field: ColourField, share: ScreenShare): ColourFieldState | undefined {
  const [output] = share.mosaic.outputs;
  return output && getColourFieldState(field, { sn: share.sn, interfaceId: output.interfaceId }, targetOf(share));
}

const LABELS = {
  colorSpace: 'device-attribute-sampling',
  colorDepth: 'device-attribute-bitDepth',
  dynamicRange: 'device-attribute-dynamicRange',
} as const satisfies { [Field in ColourField]?: MessageId };

/**
 * Withholds a colour that an output cannot carry, which the operator is then told, or that the operator does not want on
 * air after all.
 */
async function mayChange(tag: keyof typeof LABELS, guid: string, value: number): Promise<boolean> {
  const screen = readScreen(guid);
  if (!screen) return true;
  const isLight = tag === 'dynamicRange' && !isHdrDynamicRange(value);
  const isSame = lastingOn(screen.snList);
  const isCarried = isLight || (await isScreenColourCarried(screen, { tag, value }));
  return isCarried && isSame() && mayRecolour(screen, LABELS[tag]);
}

const OPTIONS = {
  serves: 'screen',
  tag: DeviceReportTag.screenColorTag,
  pace: 'end',
  findObstacle: findOutputsObstacle,
} as const;

/** Finds what a device describes of a screen's colours. Without a description the rows say that nothing is known. */
const feature = (share: ScreenShare) => describeScreen(share, 'Features');

const colourField = (field: ColourField, labelId: MessageId): ColourRow[] => [
  {
    kind: 'select',
    path: 'preset',
    labelId,
    isOffered: (_, share) => getScreenColourState(field, share)?.isSupport ?? true,
    options(share) {
      const options = listColourOptions(field, getScreenColourState(field, share));
      return field === 'colorGamut' ? explainGamuts(options, share, targetOf(share)) : options;
    },
    isMixed: (_, share) => areOutputsMixed(field, share),
    findObstacle: (_, share) =>
      getScreenColourState(field, share)?.isEditable === false ? 'colour-fixed-by-card' : undefined,
    // The chosen value is shown as the one in force until the devices tell what has come of it.
    complete: (value) => (value.preset === fromInput ? value : { ...value, actual: value.preset }),
  },
];

export const colorSpaceSection = section({
  titleId: 'device-attribute-sampling',
  setting: screenSetting('colorSpace', {
    ...OPTIONS,
    check: async ([entry]) => !entry || mayChange('colorSpace', entry.guid, entry.colorSpace.preset),
    send: ([{ guid, screenId, colorSpace }], device) =>
      putScreenColorSpace([{ screenId, colorSpace: { preset: colorSpace.preset } }], { ...device, screenGuid: guid }),
  }),
  feature,
  fields: colourField('colorSpace', 'device-attribute-sampling'),
});

export const colorDepthSection = section({
  titleId: 'device-attribute-bitDepth',
  setting: screenSetting('colorDepth', {
    ...OPTIONS,
    check: async ([entry]) => !entry || mayChange('colorDepth', entry.guid, entry.colorDepth.preset),
    send: ([{ guid, screenId, colorDepth }], device) =>
      putScreenColorDepth([{ screenId, colorDepth: { preset: colorDepth.preset } }], { ...device, screenGuid: guid }),
  }),
  feature,
  fields: colourField('colorDepth', 'device-attribute-bitDepth'),
});

export const dynamicRangeSection = section({
  titleId: 'device-attribute-dynamicRange',
  setting: screenSetting('dynamicRange', {
    ...OPTIONS,
    check: async ([entry]) => !entry || mayChange('dynamicRange', entry.guid, entry.dynamicRange.preset),
    send: ([{ guid, screenId, dynamicRange }], device) =>
      putScreenColorDynamicRange([{ screenId, colorDynamicRange: { preset: dynamicRange.preset } }], {
        ...device,
        screenGuid: guid,
      }),
  }),
  feature,
  fields: colourField('dynamicRange', 'device-attribute-dynamicRange'),
});

export const colorGamutSection = section({
  titleId: 'device-attribute-colorGamut',
  setting: screenSetting('colorGamut', {
    ...OPTIONS,
    send: ([{ guid, screenId, colorGamut }], device) =>
      putScreenColorGamut([{ screenId, colorGamut: { preset: colorGamut.preset } }], { ...device, screenGuid: guid }),
  }),
  feature,
  fields: colourField('colorGamut', 'device-attribute-colorGamut'),
});

/** The dynamic range in force. */
const rangeOf = ({ dynamicRange }: ScreenShare) => getActualRange(dynamicRange);

/** Gives the fields that belong to the dynamic range in force, as far as the device has them. */
const getHdrFieldSupport = (share: ScreenShare): HdrFieldSupport =>
  readHdrFieldSupport(rangeOf(share), share.hdr, {
    hdr: describeScreen(share, 'Features.DynamicRange.HDR'),
    sdr: describeScreen(share, 'Features.DynamicRange.SDR'),
  });

export const hdrSection = section({
  titleId: 'device-attribute-dynamicRange',
  setting: screenSetting('hdr', {
    serves: 'screen',
    tag: DeviceReportTag.screenColorTag,
    findObstacle: findOutputsObstacle,
    send: ([{ guid, screenId, hdr }], device) => putScreenHdr([{ screenId, hdr }], { ...device, screenGuid: guid }),
  }),
  feature,
  fields: createHdrFields(getHdrFieldSupport, rangeOf),
});
