import { isOnAll, isOnAny } from '../../device/screenRules/commonState';
import { EdgeFusionMode } from '../../foundation/enums/screen';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { toOnOff } from '../../foundation/utils/toOnOff';

/**
 * Gives the blending of a screen. Where its devices differ, it is on, and each output has its own: those settings fit
 * any layout.
 */
export const readBlending = (screen: ScreenRecord): DeviceScreenInfo['edgeFusion'] => ({
  enable: toOnOff(isOnAny(screen, ({ edgeFusion }) => edgeFusion?.enable)),
  mode: isOnAll(screen, ({ edgeFusion }) => (edgeFusion?.mode ?? EdgeFusionMode.basic) === EdgeFusionMode.basic)
    ? EdgeFusionMode.basic
    : EdgeFusionMode.advanced,
});
