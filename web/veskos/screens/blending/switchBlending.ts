import { createQueue } from '../../../common/createQueue';
import { toast } from '../../../kit/toast/toast';
import { lasting } from '../../api/stores/terms';
import { EdgeFusionMode, OnOff } from '../../foundation/enums/screen';
import { formatMessage } from '../../foundation/messages/lookup';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { isIrregularLayout } from '../mosaic/changeWithBlending';
import { setEdgeFusionMode } from '../mosaic/setEdgeFusionMode';
import { readScreen } from '../stores/screenStore';
import { findBlendingSwitchObstacle } from './blendingObstacles';
import { readBlending } from './readBlending';

type Blending = DeviceScreenInfo['edgeFusion'];

/** Asks the devices which blending a layout allows: the basic mode needs a regular grid. */
export async function getEdgeFusionOverlapState(
  screen: Pick<ScreenRecord, 'guid' | 'mosaic'>,
  { enable, mode }: Blending,
): Promise<'irregularScreen' | 'noOverlapEnable'> {
  const isAsked = enable === OnOff.on && mode === EdgeFusionMode.basic;
  return isAsked && (await isIrregularLayout(screen, screen.mosaic.outputs)) ? 'irregularScreen' : 'noOverlapEnable';
}

const inTurn = createQueue(lasting, false);

/**
 * Changes the blending of a screen on all its devices, which may differ until then. The changes are made one after the
 * other: each request names both the switch and the mode, as the one before left them.
 */
export const changeBlending = (guid: string, change: (now: Blending) => Blending): Promise<boolean> =>
  inTurn((isOpen) => applyBlending(guid, change, isOpen));

async function applyBlending(
  guid: string,
  change: (now: Blending) => Blending,
  isOpen: () => boolean,
): Promise<boolean> {
  const screen = readScreen(guid);
  if (!screen) return false;
  const obstacle = findBlendingSwitchObstacle(guid);
  if (obstacle) {
    toast.info(formatMessage({ id: obstacle }));
    return false;
  }
  const now = readBlending(screen);
  const wish = change(now);
  const isChosen = wish.enable === OnOff.on || wish.mode !== now.mode;
  const state = await getEdgeFusionOverlapState(screen, { ...wish, enable: isChosen ? OnOff.on : OnOff.off });
  if (!isOpen()) return false;
  if (state === 'irregularScreen') {
    toast.warning(formatMessage({ id: 'overlap-irregular-screen-tips' }));
    return false;
  }
  return setEdgeFusionMode([{ guid, ...wish }]);
}
