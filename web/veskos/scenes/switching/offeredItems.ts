import { isControllerDisplayDevice } from '../../device/capabilities/controllerDisplay';
import { DeviceWorkMode } from '../../foundation/enums/device';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { CONTROL_DEVICE_MODELS, SWITCHER_MODELS, VIDEO_SPLICER_MODELS } from '../../foundation/tables/modelLists';
import { getSelectedScreens, getSwitchTargets } from './switchTargets';

const MODES_WITHOUT_TAKE = [DeviceWorkMode.controller2in1, DeviceWorkMode.ByPass];

type OptionalItem = 'effect' | 't-bar' | 'screenPreview' | 'screenTakeMode';

/**
 * Whether the switching block offers an item. Not every device that can take has all the means for it, and one among those
 * of the selected screens is enough.
 */
export const isOffered = (item: OptionalItem): boolean => getSwitchTargets().some(({ sn }) => offers(sn, item));

function offers(sn: string, item: OptionalItem): boolean {
  const device = readDeviceBaseInfo(sn);
  if (!device) return false;
  const workMode = device.mode?.workMode;
  const hasEffect = ![...VIDEO_SPLICER_MODELS, ...CONTROL_DEVICE_MODELS].includes(device.modelId);
  const hasTBar = workMode !== DeviceWorkMode.splicerAndCtrl;
  return {
    effect: hasEffect,
    't-bar': hasTBar,
    screenPreview: hasEffect && hasTBar && !SWITCHER_MODELS.includes(device.modelId),
    screenTakeMode:
      !CONTROL_DEVICE_MODELS.includes(device.modelId) && !MODES_WITHOUT_TAKE.some((mode) => mode === workMode),
  }[item];
}

/**
 * Whether only devices are selected whose keys for a preview are hidden. With other devices the keys stay, and say what is
 * missing.
 */
export function isControllerDisplaySelected(): boolean {
  const screens = getSelectedScreens();
  return screens.length > 0 && screens.every(({ sn }) => isControllerDisplayDevice(readDeviceBaseInfo(sn)));
}
