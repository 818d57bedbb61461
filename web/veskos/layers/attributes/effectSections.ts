// How the picture of layers is coloured, and how much of what lies behind shows through.

import {
  putLayersImageQuality,
  putLayersInverse,
  putLayersMonochrome,
  putLayersOpacity,
} from '../../api/endpoints/layers';
import { channelFields, colourFields } from '../../device/settings/pictureFields';
import { describeLayer, section } from '../../device/settings/section';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { logger } from '../../foundation/logging/logger';
import type { MessageId } from '../../foundation/messages/lookup';
import { LayerEffectAttrKey } from '../../sync/binding/attributeKeys';
import { checksResources } from '../assess/checkChangedLayers';
import type { EditorLayer } from '../editorTypes';
import { layerSetting, sendEach } from './layerSetting';
import { withDefaults } from './withDefaults';

/** The colour adjustments of layers as a setting. */
export const layerImageQualitySetting = layerSetting('imageQuality', {
  send: putLayersImageQuality,
  tag: DeviceReportTag.layerImageQualityTag,
});

/** The ranges of the coefficients, for devices that only describe the channels. */
const COEFFICIENTS = {
  'Contrast.Coefficient.Min': 0,
  'Contrast.Coefficient.Max': 100,
  'Brightness.Coefficient.Min': 0,
  'Brightness.Coefficient.Max': 200,
};

const describePicture = (layer: EditorLayer) => withDefaults(describeLayer(layer, 'ImageQuality'), COEFFICIENTS);

const [contrast, brightness, hue, saturation] = colourFields(LayerEffectAttrKey);

export const layerColourSection = section({
  titleId: 'effect-adjust-color-title',
  setting: layerImageQualitySetting,
  feature: describePicture,
  // The report that answers this writes the line that ends it.
  onTurn: (unique, shown) =>
    logger.info(`[perf][layer-imageQuality]: imageQuality start from=MIDI ${JSON.stringify({ [unique]: shown })}`),
  fields: [
    contrast,
    brightness,
    {
      ...hue,
      // To devices whose neutral hue is another number, 0 means that none was chosen.
      standIn: (picture, layer) => (picture.hue === 0 ? describePicture(layer)?.number('Hue.Value') : undefined),
    },
    saturation,
  ],
});

const channelSection = (titleId: MessageId, part: 'contrast' | 'brightness', feature: string) =>
  section({
    titleId,
    setting: layerImageQualitySetting,
    feature: describePicture,
    fields: channelFields(part, feature),
  });

export const LAYER_CHANNEL_SECTIONS = [
  channelSection('screen-contrast-channels', 'contrast', 'Contrast'),
  channelSection('screen-brightness-channels', 'brightness', 'Brightness'),
];

export const opacitySetting = layerSetting('opacity', {
  send: putLayersOpacity,
  check: checksResources('opacity', { logContext: 'layer-opacity' }),
  tag: DeviceReportTag.layerOpacityTag,
});

export const opacitySection = section({
  titleId: 'layer-attr-opacity',
  setting: opacitySetting,
  feature: (layer) => describeLayer(layer, 'Opacity'),
  fields: [
    {
      kind: 'slider',
      path: '',
      labelId: 'layer-attr-opacity',
      feature: '',
      knob: { unique: LayerEffectAttrKey.opacity },
    },
  ],
});

/**
 * Devices describe the transparency of a picture over a programme apart from that of other layers, and without limits.
 */
export const osdOpacitySection = {
  ...opacitySection,
  feature: (layer: EditorLayer) =>
    withDefaults(describeLayer(layer, 'OSD.Picture.PictureComponent.Opacity'), { Min: 0, Max: 100, Value: 100 }),
};

export const monochromeSetting = layerSetting('general', {
  send: sendEach(putLayersMonochrome, ({ layerId, general: { isMonochrome } }) => ({ layerId, isMonochrome })),
});

export const inverseSetting = layerSetting('general', {
  send: sendEach(putLayersInverse, ({ layerId, general: { isInverse } }) => ({ layerId, isInverse })),
});

/** The two switches below the colours. */
export const COLOUR_SWITCH_SECTIONS = [
  section({
    titleId: 'layer-attr-monochrome',
    setting: monochromeSetting,
    feature: (layer) => describeLayer(layer, 'IsMonochrome'),
    fields: [{ kind: 'switch', path: 'isMonochrome', labelId: 'layer-attr-monochrome' }],
  }),
  section({
    titleId: 'layer-attr-inverse',
    setting: inverseSetting,
    feature: (layer) => describeLayer(layer, 'IsInverse'),
    fields: [{ kind: 'switch', path: 'isInverse', labelId: 'layer-attr-inverse' }],
  }),
];
