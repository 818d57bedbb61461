import { supportsKeyFrame, supportsPresetSwitchEffect } from '../../device/capabilities/presetFeatures';
import { isSplicing } from '../../device/presets/presetRequests';
import { DeviceType } from '../../foundation/enums/device';
import type { DeviceRecord } from '../../foundation/types/device';

export type SceneDisplayOption = 'showSerial' | 'executeKeyframes' | 'switchOptions' | 'effects' | 'none';

/** Which options the panel offers goes by the project's first device. */
export function getSceneDisplayOption(devices: readonly DeviceRecord[]): SceneDisplayOption {
  const [first] = devices;
  if (first?.type === DeviceType.splicer) return 'showSerial';
  if (first?.type !== DeviceType.switch) return supportsPresetSwitchEffect(first?.sn) ? 'effects' : 'none';
  if (!devices.every(isSplicing)) return 'switchOptions';
  return supportsKeyFrame(first.sn) ? 'executeKeyframes' : 'none';
}
