import { putLayersFlip } from '../../api/endpoints/layers';
import { describeLayer, section } from '../../device/settings/section';
import { LayerCopyType } from '../../foundation/enums/layer';
import { checksResources } from '../assess/checkChangedLayers';
import { layerSetting, sendEach } from './layerSetting';

const { normal, horizontal, vertical } = LayerCopyType;

const FLIPS = [
  { value: normal, labelId: 'layer-attr-flip-normal' },
  { value: horizontal, labelId: 'layer-attr-flip-hor' },
  { value: vertical, labelId: 'layer-attr-flip-ver' },
  { value: horizontal | vertical, labelId: 'layer-attr-flip-all' },
] as const;

export const flipSetting = layerSetting('general', {
  check: checksResources('general', {
    logContext: 'layer-flip',
    isCostly: ({ flipType }) => flipType !== normal,
  }),
  send: sendEach(putLayersFlip, ({ layerId, general: { flipType } }) => ({ layerId, flipType })),
});

/** The section that shows the picture of layers the other way round. */
export const flipSection = section({
  titleId: 'layer-attr-flip',
  setting: flipSetting,
  feature: (layer) => describeLayer(layer, 'FlipType'),
  fields: [{ kind: 'select', path: 'flipType', labelId: 'layer-attr-flip', options: () => FLIPS }],
});
