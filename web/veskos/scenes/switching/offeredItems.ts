import { DeviceWorkMode } from '../../foundation/enums/device';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { CONTROL_DEVICE_MODELS, SWITCHER_MODELS, VIDEO_SPLICER_MODELS } from '../../foundation/tables/modelLists';
import { getSwitchTargets } from './switchTargets';

type OptionalItem = 'effect' | 't-bar' | 'screenPreview';

/** Not every device that can take has all the means for it. The first selected screen decides. */
export function isOffered(item: OptionalItem): boolean {
  const [screen] = getSwitchTargets();
  const device = screen && readDeviceBaseInfo(screen.sn);
  if (!device) return false;
  const hasEffect = ![...VIDEO_SPLICER_MODELS, ...CONTROL_DEVICE_MODELS].includes(device.modelId);
  const hasTBar = device.mode?.workMode !== DeviceWorkMode.splicerAndCtrl;
  if (item === 'screenPreview') return hasEffect && hasTBar && !SWITCHER_MODELS.includes(device.modelId);
  return item === 'effect' ? hasEffect : hasTBar;
}
