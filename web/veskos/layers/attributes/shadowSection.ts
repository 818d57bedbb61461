import { resetFields } from '../../../kit/form/changeField';
import { putLayersShadow } from '../../api/endpoints/layers';
import { describeLayer, section } from '../../device/settings/section';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { checksResources } from '../assess/checkChangedLayers';
import { layerSetting } from './layerSetting';
import { withDefaults } from './withDefaults';

/** The values of a reset where the description says nothing. */
const DEFAULTS: Readonly<Record<string, number>> = {
  'Window.X.Value': 5,
  'Window.Y.Value': 5,
  'Window.Width.Value': 100,
  'Window.Height.Value': 100,
  'General.Feather.Value': 5,
  'Color.Opacity.Value': 100,
  'Color.R.Value': 175,
  'Color.G.Value': 175,
  'Color.B.Value': 175,
};

export const shadowSetting = layerSetting('shadow', {
  send: putLayersShadow,
  check: checksResources('shadow', {
    logContext: 'layer-shadow',
    isCostly: ({ general }, old) => general.enable === OnOff.on && old.general.enable === OnOff.off,
  }),
  tag: DeviceReportTag.layerShadowTag,
});

const offset = () => ({ min: -100, max: 100 });
const length = () => ({ min: 5, max: 200 });
const percent = () => ({ min: 0, max: 100 });

const shadowTable = section({
  titleId: 'layer-shadow',
  setting: shadowSetting,
  feature: (layer) => withDefaults(describeLayer(layer, 'Shadow'), DEFAULTS),
  switchPath: 'general.enable',
  fields: [
    { kind: 'slider', path: 'window.x', labelId: 'layer-shadow-x', feature: 'Window.X', range: offset },
    { kind: 'slider', path: 'window.y', labelId: 'layer-shadow-y', feature: 'Window.Y', range: offset },
    {
      kind: 'slider',
      path: 'window.width',
      labelId: 'edit-layer-attr-layer-width',
      feature: 'Window.Width',
      range: length,
    },
    {
      kind: 'slider',
      path: 'window.height',
      labelId: 'edit-layer-attr-layer-height',
      feature: 'Window.Height',
      range: length,
    },
    {
      kind: 'slider',
      path: 'general.feather',
      labelId: 'layer-attr-feather',
      feature: 'General.Feather',
      range: percent,
    },
    { kind: 'slider', path: 'color.opacity', labelId: 'layer-attr-opacity', feature: 'Color.Opacity', range: percent },
    {
      kind: 'colour',
      path: 'color',
      labelId: 'layer-attr-color-select',
      feature: 'Color',
      // The opacity lies in the same record, but has a field of its own.
      standIn: ({ color: { R, G, B } }) => ({ R, G, B }),
    },
  ],
});

/**
 * The section for the shadow under layers. Its place and size are in per cent of the layer. A layer without a shadow so
 * far gets that of the description, since one without any size would not be seen.
 */
export const shadowSection: typeof shadowTable = {
  ...shadowTable,
  completeSwitch: (shadow, layer) =>
    shadow.window.width && shadow.window.height ? shadow : resetFields(shadowTable)(shadow, layer),
};
