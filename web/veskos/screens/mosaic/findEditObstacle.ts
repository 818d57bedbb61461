import { toast } from '../../../kit/toast/toast';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { ScreenType } from '../../foundation/enums/screen';
import { formatMessage } from '../../foundation/messages/lookup';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { getBusyDeviceTips } from '../model/screenBlockage';
import { readScreen, useScreenStore } from '../stores/screenStore';
import { isScreenTestPatternOn } from '../testPattern/testPatternTypes';

const TYPES_WITH_FREE_OUTPUTS = [ScreenType.null, ScreenType.normal, ScreenType.AUX];

/** Whether the operator chooses and places the outputs of a screen. */
export const hasFreeOutputs = ({ isSuperScreen, type }: ScreenRecord) =>
  !isSuperScreen && TYPES_WITH_FREE_OUTPUTS.includes(type);

/** Whether a screen has lost its last output. It then takes a connector of any type, and of any device. */
export const isEmptied = (screen: ScreenRecord) => hasFreeOutputs(screen) && screen.mosaic.outputs.length === 0;

/** Why the outputs of the screen cannot be changed now. */
export function findEditObstacle(screen: ScreenRecord): string | undefined {
  if (screen.isSuperScreen) return formatMessage({ id: 'output-editor-group' });
  if (!hasFreeOutputs(screen)) return formatMessage({ id: 'output-editor-fixed' });
  if (useScreenStore.getState().screenLock) return formatMessage({ id: 'page.screen.screenLocked' });
  if (isScreenTestPatternOn(screen)) return formatMessage({ id: 'device-testPattern-screen-msg' });
  return findDevicesObstacle(screen.snList);
}

/** The screen whose outputs are to be changed. If that cannot be done now, the operator is told why. */
export function findEditableScreen(guid: string): ScreenRecord | undefined {
  const screen = readScreen(guid);
  const obstacle = screen && findEditObstacle(screen);
  if (!obstacle) return screen;
  toast.warning(obstacle);
  return undefined;
}

/** A change goes to all devices of the screen, so one that cannot take it stops it. */
export function findDevicesObstacle(snList: readonly string[]): string | undefined {
  const offline = snList.map(readDeviceBaseInfo).find((device) => device?.online === DeviceOnlineState.offline);
  if (offline) return `${offline.deviceName}: ${formatMessage({ id: 'device-home-offline' })}`;
  return getBusyDeviceTips(snList)[0];
}
