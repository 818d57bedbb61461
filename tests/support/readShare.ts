import { findShare } from '../../web/veskos/device/screenRules/commonState';
import type { ScreenRecord } from '../../web/veskos/foundation/types/screenRecord';

/** Gives what one device has set for a screen: the one that takes the requests about the whole screen. */
export const readShare = (screen: ScreenRecord | undefined) => screen && findShare(screen, screen.sn);
