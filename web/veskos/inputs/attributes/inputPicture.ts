import { readPath } from '../../../kit/form/paths';
import type { FeatureElement, Field } from '../../../kit/form/section';
import type { Setting } from '../../../kit/form/setting';
import { putInterfaceImageQuality } from '../../api/endpoints/interfaceTiming';
import { getImageQualityInterface } from '../../device/capabilities/interfaceFeatures';
import { normalizeGamma, scaleGamma } from '../../device/screenRules/normalizeGamma';
import { UNSUPPORTED } from '../../device/settings/findFeature';
import { type DeviceInterface, interfaceSetting } from '../../device/settings/interfaceSetting';
import { channelFields, colourFields } from '../../device/settings/pictureFields';
import { section } from '../../device/settings/section';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { logger } from '../../foundation/logging/logger';
import type { MessageId } from '../../foundation/messages/lookup';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { InputImageQuality } from '../../foundation/types/inputPicture';
import { InputEffectAttrKey } from '../../sync/binding/attributeKeys';

type PictureField = Field<DeviceInterface, InputImageQuality, MessageId>;

function describePicture(record: DeviceInterface): FeatureElement | undefined {
  const description = readDeviceXml(record.sn);
  return description ? (getImageQualityInterface(description, record) ?? UNSUPPORTED) : undefined;
}

/** The picture of an input, before it reaches any layer. */
export const inputPictureSetting = interfaceSetting('imageQuality', {
  tag: DeviceReportTag.interfaceColorAdjustTag,
  isInPresets: true,
  send(entries, device) {
    const body = entries.flatMap(({ interfaceId, imageQuality }) =>
      imageQuality ? { interfaceId, imageQuality } : [],
    );
    for (const { interfaceId, imageQuality } of body) {
      const { saturation, hue, gamma } = imageQuality;
      logger.info('[数据回跳防护] handleChange发送请求', { interfaceId, seq: device.seq, saturation, hue, gamma });
    }
    return putInterfaceImageQuality(body, device);
  },
}) as Setting<DeviceInterface, InputImageQuality>;

/**
 * Tells in the log which move of a slider leads to which request, so that a late report can be told from a new move.
 */
function logMove(text: string, move: object): void {
  const currentSeq = tagSequence.current(DeviceReportTag.interfaceColorAdjustTag);
  logger.info(`[数据回跳防护] ${text}`, { ...move, seq: currentSeq + 1, currentSeq });
}

const withLog = (field: PictureField): PictureField => ({
  ...field,
  complete(picture, record) {
    logMove('sliderChange触发', { type: field.path, value: readPath(picture, field.path) });
    return field.complete?.(picture, record) ?? picture;
  },
});

export const inputColourSection = section<DeviceInterface, InputImageQuality>({
  titleId: 'effect-adjust-color-title',
  setting: inputPictureSetting,
  feature: describePicture,
  fields: (
    [
      ...colourFields(InputEffectAttrKey),
      {
        kind: 'slider',
        path: 'gamma',
        labelId: 'led-screen-gamma-title',
        feature: 'Gamma',
        // The description has the numbers that the operator reads, and the devices have them multiplied.
        unit: {
          toShown: (stored, { imageQuality }) =>
            normalizeGamma({ gammaScale: imageQuality?.gammaScale, gamma: stored })?.gamma ?? stored,
        },
        complete: scaleGamma,
      },
    ] satisfies PictureField[]
  ).map(withLog),
});

const channelSection = (
  titleId: MessageId,
  part: 'contrast' | 'brightness' | 'shadow' | 'highLight',
  feature: string,
) =>
  section<DeviceInterface, InputImageQuality>({
    titleId,
    setting: inputPictureSetting,
    feature: describePicture,
    fields: channelFields(part, feature).map(
      (field): PictureField => ({
        ...field,
        complete(picture) {
          const { path } = field;
          logMove('sliderRGBChange触发', { attr: part, key: path.at(-1), value: readPath(picture, path) });
          return picture;
        },
      }),
    ),
  });

export const INPUT_CHANNEL_SECTIONS = [
  channelSection('screen-contrast-channels', 'contrast', 'Contrast'),
  channelSection('screen-brightness-channels', 'brightness', 'Brightness'),
  channelSection('effect-adjust-shadow', 'shadow', 'Shadow'),
  channelSection('effect-adjust-highlight', 'highLight', 'HighLight'),
];
