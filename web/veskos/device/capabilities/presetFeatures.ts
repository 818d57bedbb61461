import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { readDeviceBaseInfo, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { PRESET_EFFECT_MODELS } from '../../foundation/tables/modelLists';
import { isKeyframeDisabled } from './layerFeatures';

/** Whether a device has a transition for presets alone. Switchers use that of their takes. */
export function supportsPresetSwitchEffect(sn: string | undefined): boolean {
  const modelId = sn ? readDeviceBaseInfo(sn)?.modelId : undefined;
  if (!sn || modelId === undefined || !PRESET_EFFECT_MODELS.includes(modelId)) return false;
  return readDeviceXml(sn)?.supports('Features.Preset.SwitchEffect') ?? false;
}

/** Whether layers can travel on a device while a preset is loaded. */
export const supportsKeyFrame = (sn: string) =>
  !isKeyframeDisabled(sn) && Boolean(readDeviceXml(sn)?.layer(LayerTypeBit.normal)?.supports('KeyFrame'));
