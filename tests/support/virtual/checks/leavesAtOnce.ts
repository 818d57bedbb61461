import { useProjectDeviceStore } from '../../../../web/veskos/api/stores/projectDevices';
import { isUnseen } from '../../../../web/veskos/device/reread/missedReports';
import { DeviceStoreKey } from '../../../../web/veskos/foundation/stores/deviceStoreKey';
import { hasUnfinishedEdits } from '../../../../web/veskos/layers/actions/editsUnderWay';
import { isSwitchUnseen } from '../../../../web/veskos/scenes/switching/othersSwitches';
import { findSwitchObstacle } from '../../../../web/veskos/scenes/switching/switchObstacles';
import { devicesOf, getSwitchTargets, guidsOf } from '../../../../web/veskos/scenes/switching/switchTargets';
import { listTurns } from '../../../../web/veskos/scenes/switching/Turn';
import { findCause } from '../causes';
import type { MakeCheck, Step } from '../Stage';
import { findWish } from './requests';

/** So long a press may need to leave the page. */
const AT_ONCE_MS = 10;
/** So long a press for freeze or black may be on its way, which a switch follows. */
const COVER_MS = 5000;
const SWITCHES = ['cut', 'take', 'match'] as const;

/**
 * A press that the table allows leaves at once when nothing of the operator's own is ahead of it, whatever others, another
 * screen or another device do.
 */
export const leavesAtOnce: MakeCheck = ({ report }) => {
  let free: readonly string[] = [];
  let coveredAtMs = -Infinity;
  const sent = new Set<Step | undefined>();

  return {
    onStep() {
      const screens = getSwitchTargets();
      const [guids, snList] = [guidsOf(screens), devicesOf(screens)];
      const isOwnAhead =
        listTurns().some((turn) => turn.isOwn && turn.guids.some((guid) => guids.includes(guid))) ||
        snList.some((sn) => hasUnfinishedEdits(sn) || isUnseen(sn, DeviceStoreKey.layerList)) ||
        performance.now() - coveredAtMs < COVER_MS;
      const isOpen = Boolean(useProjectDeviceStore.getState().project) && !isOwnAhead && !isSwitchUnseen(guids);
      free = SWITCHES.filter((press) => isOpen && !findSwitchObstacle(press));
    },
    onWish(wish) {
      if (wish === 'freeze' || wish === 'black') coveredAtMs = performance.now();
      const step = findCause();
      if (step?.by !== 'own' || !free.includes(wish)) return;
      setTimeout(() => sent.has(step) || report(`${wish} does not leave at once`), AT_ONCE_MS);
    },
    onSend(name, body) {
      if (SWITCHES.some((press) => press === findWish(name, body))) sent.add(findCause());
    },
  };
};
