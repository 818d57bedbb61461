import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { logger } from '../../foundation/logging/logger';
import { readDeviceBaseInfo, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { PRESET_EFFECT_MODELS } from '../../foundation/tables/modelLists';
import { isKeyframeDisabled } from './layerFeatures';

/** The descriptions that are in the log already. */
const logged = new WeakSet<object>();

/** Whether a device has a transition for presets alone. Switchers use that of their takes. */
export function supportsPresetSwitchEffect(sn: string | undefined): boolean {
  const modelId = sn ? readDeviceBaseInfo(sn)?.modelId : undefined;
  if (!sn || modelId === undefined || !PRESET_EFFECT_MODELS.includes(modelId)) return false;
  const description = readDeviceXml(sn);
  if (!description) return false;
  // Each description is logged once, because views ask this each time they are drawn.
  if (!logged.has(description))
    logger.debug('xmldata', { sn, feature: description.feature()?.getData('Features.Preset') });
  logged.add(description);
  return description.supports('Features.Preset.SwitchEffect');
}

/** Whether layers can travel on a device while a preset is loaded. */
export const supportsKeyFrame = (sn: string) =>
  !isKeyframeDisabled(sn) && Boolean(readDeviceXml(sn)?.layer(LayerTypeBit.normal)?.supports('KeyFrame'));
