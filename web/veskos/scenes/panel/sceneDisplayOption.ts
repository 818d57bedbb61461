import { isSplicing } from '../../device/presets/presetRequests';
import { DeviceType } from '../../foundation/enums/device';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';

export type SceneDisplayOption = 'showSerial' | 'switchOptions' | 'effects' | 'none';

/** Which options the panel offers goes by the project's first device. A splicing switcher always runs its key frames. */
export function getSceneDisplayOption(devices: readonly DeviceRecord[]): SceneDisplayOption {
  const [first] = devices;
  if (first?.type === DeviceType.splicer) return 'showSerial';
  if (first?.type === DeviceType.switch) return devices.every(isSplicing) ? 'none' : 'switchOptions';
  return first && readDeviceXml(first.sn)?.supports('Features.Preset.SwitchEffect') ? 'effects' : 'none';
}
