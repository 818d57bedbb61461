import type { Field } from '../../../kit/form/section';
import { putScreenImageQuality } from '../../api/endpoints/screenOutput';
import { normalizeGamma, scaleGamma } from '../../device/screenRules/normalizeGamma';
import { channelFields, colourFields } from '../../device/settings/pictureFields';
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
  isInPresets: true,
  findObstacle: findPictureObstacle,
  send: ([{ guid, imageQuality }], device) => putScreenImageQuality(imageQuality, { ...device, screenGuid: guid }),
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
  kind: 'slider',
  path: 'gamma',
  labelId: 'led-screen-gamma-title',
  feature: 'Gamma',
  isOffered: (_, share) => getGammaRange(describePicture(share)).support,
  range: (_, share) => getGammaRange(describePicture(share)),
  // The description has the numbers that the operator reads, and the devices have them multiplied.
  unit: {
    toShown: (stored, { imageQuality }) => normalizeGamma({ ...imageQuality, gamma: stored })?.gamma ?? stored,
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
    ...colourFields(ScreenEffectAttrKey),
    gamma,
    {
      kind: 'slider',
      path: 'colorTemperature.quickAdjust.value',
      feature: 'ColorTemperature',
      labelId: 'led-screen-color-temperature',
      unit: { suffix: 'K' },
      knob: { unique: ScreenEffectAttrKey.colorTemperature },
    },
  ],
});

const channelSection = (titleId: MessageId, part: 'contrast' | 'brightness', feature: string) =>
  section({
    titleId,
    setting,
    feature: describePicture,
    fields: channelFields(part, feature),
  });

export const SCREEN_COLOUR_SECTIONS = [
  screenColourSection,
  channelSection('screen-contrast-channels', 'contrast', 'Contrast'),
  channelSection('screen-brightness-channels', 'brightness', 'Brightness'),
];
