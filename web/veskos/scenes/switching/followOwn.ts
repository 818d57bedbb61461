import { lastingOn } from '../../api/stores/terms';
import { readUnseen } from '../../device/reread/readUnseen';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { sendEditsFirst } from '../../layers/actions/editsUnderWay';
import { coversSettled } from './covers';
import { isSwitchUnseen } from './othersSwitches';
import { canFollow, devicesOf, findScreens } from './switchTargets';
import type { Turn } from './Turn';

type Obstacle = 'switching-out-of-date' | 'switching-earlier-failed' | 'switching-look-changed' | undefined;

/**
 * Has a press follow all that the operator has pressed or changed before for the same screens, and this work. Gives why it
 * cannot, as a promise only if there is something to wait for. Without that its request leaves before the page draws
 * anything of the press, which takes much longer.
 */
export function followOwn(
  turn: Turn,
  {
    guids = turn.guids,
    isToAir = true,
    work,
  }: { guids?: readonly string[]; isToAir?: boolean; work?: Promise<unknown> | boolean },
): Promise<Obstacle> | Obstacle {
  const snList = devicesOf(findScreens(guids));
  const areOurs = lastingOn(snList);
  const covers = isToAir ? coversSettled(guids) : true;
  // A device that does not follow the press may not answer either.
  const reading = readUnseen(snList.filter(canFollow), DeviceStoreKey.layerList);
  const waits = [sendEditsFirst(snList, guids), covers, reading, work];
  const ahead = waits.filter((wait) => wait instanceof Promise);
  const findObstacle = () =>
    isToAir && isSwitchUnseen(guids, turn.pressedAtMs) ? ('switching-look-changed' as const) : undefined;

  async function wait(): Promise<Obstacle> {
    const isExpected = await turn.comes(Promise.all(ahead));
    if (isExpected === undefined || turn.isLate || !areOurs()) return 'switching-out-of-date';
    // A preset brings a look of its own, whatever has become of the one before.
    const isBuiltOnIt = turn.kind !== ScreenLoadingType.load;
    if ((isBuiltOnIt && !isExpected) || !(await covers)) return 'switching-earlier-failed';
    return findObstacle();
  }
  if (ahead.length + turn.ahead.length > 0) return wait();
  return turn.isLate ? 'switching-out-of-date' : findObstacle();
}
