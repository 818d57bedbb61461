import { postLayersThreedEnable } from '../../api/endpoints/layers';
import { describeLayer, section } from '../../device/settings/section';
import { layerSetting } from './layerSetting';

export const threeDSetting = layerSetting('threeD', {
  send: postLayersThreedEnable,
});

/** The section that shows a source with a picture for each eye in 3D. */
export const threeDSection = section({
  titleId: 'led-screen-attr-3d',
  setting: threeDSetting,
  feature: (layer) => describeLayer(layer, 'ThreeD'),
  fields: [{ kind: 'switch', path: 'enable', labelId: 'led-screen-attr-3d' }],
});
