import { DeviceWorkMode, ScreenControlMode } from '../../foundation/enums/device';
import { ScreenType } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import type { ScreenRecord } from '../../foundation/types/screenRecord';

/** The work mode of a screen's devices, or the way in which an LED screen is driven, can fix all its layers. */
export function findFixedMode(screen: ScreenRecord | undefined): MessageId | undefined {
  const isFixed =
    screen?.deviceList.some(({ workMode }) => workMode === DeviceWorkMode.ByPass) ||
    (screen?.type === ScreenType.LED && screen.ledScreenBaseInfo?.mode === ScreenControlMode.INDEPENDENT_CTRL);
  return isFixed ? 'layer-tool-fixed-mode' : undefined;
}
