import type { Field } from '../../../kit/form/section';
import { putScreenImageQuality } from '../../api/endpoints/screenOutput';
import { normalizeGamma, scaleGamma } from '../../device/screenRules/normalizeGamma';
import { describeScreen, section } from '../../device/settings/section';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import type { MessageId } from '../../foundation/messages/lookup';
import type { ScreenImageQuality } from '../../foundation/types/screenOutput';
import { ScreenEffectAttrKey } from '../../sync/binding/attributeKeys';
import { findPictureObstacle } from '../model/memberShares';
import { type ScreenShare, screenSetting } from '../model/screenSetting';

type ColourField = Field<ScreenShare, ScreenImageQuality, MessageId>;

const describePicture = (share: ScreenShare) => describeScreen(share, 'Features.ImageQuality');

const setting = screenSetting('imageQuality', {
  serves: 'screen',
  tag: DeviceReportTag.screenImageQualityTag,
  findObstacle: findPictureObstacle,
  send: ([{ guid, imageQuality }], seq, device) => putScreenImageQuality(imageQuality, guid, seq, device),
});

export interface GammaRange {
  min: number;
  max: number;
  step: number;
  defaultValue: number;
  support: boolean;
}

/** Gives the gammas that a description of the picture allows. What it leaves out is as on most devices. */
export function getGammaRange(picture: ReturnType<typeof describePicture>): GammaRange {
  const read = (name: string) => picture?.number(`Gamma.${name}`);
  return {
    min: read('Min') ?? 0.2,
    max: read('Max') ?? 5,
    step: read('Step') ?? 0.01,
    defaultValue: read('Value') ?? 1,
    support: Boolean(read('Support')),
  };
}

const gamma: ColourField = {
  ...{ kind: 'slider', path: 'gamma', labelId: 'led-screen-gamma-title', feature: 'Gamma' },
  isOffered: (_, share) => getGammaRange(describePicture(share)).support,
  range: (_, share) => getGammaRange(describePicture(share)),
  // The description has the numbers that the operator reads, and the devices have them multiplied.
  unit: {
    toShown: (stored, { imageQuality }) => normalizeGamma({ ...imageQuality, gamma: stored })?.gamma ?? stored,
    toStored: (shown) => shown,
  },
  complete: scaleGamma,
  knob: { unique: ScreenEffectAttrKey.gamma },
};

/** The picture of a screen as a whole. */
export const screenColourSection = section({
  titleId: 'effect-adjust-color-title',
  setting,
  feature: describePicture,
  fields: [
    {
      ...{ kind: 'slider', path: 'contrast.coefficient', labelId: 'effect-adjust-contrast-ratio' },
      feature: 'Contrast.Coefficient',
      knob: { unique: ScreenEffectAttrKey.contrast },
    },
    {
      ...{ kind: 'slider', path: 'brightness.coefficient', labelId: 'effect-adjust-brightness' },
      feature: 'Brightness.Coefficient',
      knob: { unique: ScreenEffectAttrKey.brightness },
    },
    {
      ...{ kind: 'slider', path: 'hue', labelId: 'effect-adjust-tone', feature: 'Hue' },
      knob: { unique: ScreenEffectAttrKey.hue },
    },
    {
      ...{ kind: 'slider', path: 'saturation', labelId: 'effect-adjust-saturation', feature: 'Saturation' },
      knob: { unique: ScreenEffectAttrKey.saturation },
    },
    gamma,
    {
      ...{ kind: 'slider', path: 'colorTemperature.quickAdjust.value', feature: 'ColorTemperature' },
      labelId: 'led-screen-color-temperature',
      unit: { toShown: (kelvin) => kelvin, toStored: (kelvin) => kelvin, suffix: 'K' },
      knob: { unique: ScreenEffectAttrKey.colorTemperature },
    },
  ],
});

const CHANNELS = [
  ['R', 'device-attribute-red'],
  ['G', 'device-attribute-green'],
  ['B', 'device-attribute-blue'],
] as const;

const channelSection = (titleId: MessageId, part: 'contrast' | 'brightness', feature: string) =>
  section({
    titleId,
    setting,
    feature: describePicture,
    fields: CHANNELS.map(([channel, labelId]): ColourField => {
      const path = `${part}.${channel}` as const;
      return { kind: 'slider', path, labelId, feature: `${feature}.${channel}` };
    }),
  });

export const SCREEN_COLOUR_SECTIONS = [
  screenColourSection,
  channelSection('screen-contrast-channels', 'contrast', 'Contrast'),
  channelSection('screen-brightness-channels', 'brightness', 'Brightness'),
];
