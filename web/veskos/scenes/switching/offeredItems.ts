import { isControllerDisplayDevice } from '../../device/capabilities/controllerDisplay';
import { DeviceWorkMode } from '../../foundation/enums/device';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { CONTROL_DEVICE_MODELS, SWITCHER_MODELS, VIDEO_SPLICER_MODELS } from '../../foundation/tables/modelLists';
import { getSelectedScreens, getSwitchTargets } from './switchTargets';

const MODES_WITHOUT_TAKE = [DeviceWorkMode.controller2in1, DeviceWorkMode.ByPass];

type OptionalItem = 'effect' | 't-bar' | 'screenPreview' | 'screenTakeMode';

/**
 * Whether the switching block offers an item. Not every device that can take has all the means for it. The first
 * selected screen decides.
 */
export function isOffered(item: OptionalItem): boolean {
  const [screen] = getSwitchTargets();
  const device = screen && readDeviceBaseInfo(screen.sn);
  if (!device) return false;
  const hasEffect = ![...VIDEO_SPLICER_MODELS, ...CONTROL_DEVICE_MODELS].includes(device.modelId);
  const hasTBar = device.mode?.workMode !== DeviceWorkMode.splicerAndCtrl;
  const workMode = device.mode?.workMode;
  const offers: Record<OptionalItem, boolean> = {
    effect: hasEffect,
    't-bar': hasTBar,
    screenPreview: hasEffect && hasTBar && !SWITCHER_MODELS.includes(device.modelId),
    screenTakeMode:
      !CONTROL_DEVICE_MODELS.includes(device.modelId) && !MODES_WITHOUT_TAKE.some((mode) => mode === workMode),
  };
  return offers[item];
}

/**
 * Whether a device is selected whose keys for a preview are hidden. With other devices the keys stay, and say what is
 * missing.
 */
export function isControllerDisplaySelected(): boolean {
  const [screen] = getSelectedScreens();
  return isControllerDisplayDevice(screen && readDeviceBaseInfo(screen.sn));
}
