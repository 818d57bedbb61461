import { readUnseen } from '../../device/reread/readUnseen';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { sendEditsFirst } from '../../layers/actions/editsUnderWay';
import { coversSettled } from './covers';
import { isSwitchUnseen } from './othersSwitches';
import { devicesOf, findScreens } from './switchTargets';
import type { Turn } from './Turn';

/**
 * Waits until all has left that the operator has pressed or changed before for the same screens, and this work is done.
 * Where there is nothing, that takes no time. Gives why the press cannot follow.
 */
export async function followOwn(
  turn: Turn,
  {
    guids = turn.guids,
    isToAir = true,
    work,
  }: { guids?: readonly string[]; isToAir?: boolean; work?: Promise<unknown> },
): Promise<'switching-out-of-date' | 'switching-earlier-failed' | 'switching-look-changed' | undefined> {
  const snList = devicesOf(findScreens(guids));
  const covers = isToAir ? coversSettled(guids) : true;
  const ahead = [sendEditsFirst(snList, guids), covers, readUnseen(snList, DeviceStoreKey.layerList), work];
  const isExpected = await turn.comes(Promise.all(ahead));
  if (isExpected === undefined || turn.isLate) return 'switching-out-of-date';
  // A preset brings a look of its own, whatever has become of the one before.
  const isBuiltOnIt = turn.kind !== ScreenLoadingType.load;
  if ((isBuiltOnIt && !isExpected) || !(await covers)) return 'switching-earlier-failed';
  return isToAir && isSwitchUnseen(guids, turn.pressedAtMs) ? 'switching-look-changed' : undefined;
}
