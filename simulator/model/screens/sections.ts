import type { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { AssessCheckResult } from '../../../web/veskos/foundation/enums/source';
import type { SwitchEffect } from '../../../web/veskos/foundation/types/preset';
import type { DeviceScreenInfo, SuperScreenGroup } from '../../../web/veskos/foundation/types/screen';

export interface ScreenSections {
  screenList: DeviceScreenInfo[];
  /** The last id of a screen. None is used again, or an old preset would come to lie on a new screen. */
  lastScreenId: number;
  /** Whether a take that does not say so exchanges preview and programme. */
  swapData: { enable: OnOff };
  /** The effect of a take that names none. */
  switchEffectInfo: SwitchEffect;
  /** The answer to every assessment of a change to a screen, in place of a judgement. */
  screenVerdict?: AssessCheckResult;
}

export interface ScreenServiceSections {
  superScreens: SuperScreenGroup[];
  lastSuperScreenId: number;
}
