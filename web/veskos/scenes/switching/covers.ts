import { ownedBy } from '../../api/stores/owners';
import { readLagging, untilShown } from '../../device/core/confirmOnDevices';
import { HOLDS, type Hold, isOnAll } from '../../device/screenRules/commonState';
import { createAtom } from '../../foundation/stores/atom';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { within } from '../../foundation/utils/within';
import { LONGEST_WAIT_MS } from '../../layers/actions/editsUnderWay';
import { canFollow, devicesOf, findScreens, guidsOf } from './switchTargets';

/** A screen's last press for freeze or black, until the devices have answered and followed it. */
interface Cover {
  guid: string;
  hold: Hold;
  /** Whether all devices of its screens have followed it. */
  answer: Promise<boolean>;
}

const coversAtom = ownedBy('project', createAtom<readonly Cover[]>('covers', []));

/** Whether screens are covered. One without a device that is there gets neither the cover nor what is switched under it. */
const areCovered = (guids: readonly string[], hold: Hold) =>
  findScreens(guids).every((screen) => isOnAll(screen, HOLDS[hold]) || !devicesOf([screen]).some(canFollow));

/**
 * Notes a press for freeze or black, which may be to cover what goes on air next. One that releases screens has no hold.
 * A lost answer does not hold up the show for longer than any press waits.
 */
export function noteCover(screens: readonly ScreenRecord[], hold: Hold | undefined, taken: Promise<boolean>): void {
  const guids = guidsOf(screens);
  const others = coversAtom.get().filter(({ guid }) => !guids.includes(guid));
  coversAtom.set(others);
  if (!hold) return;
  const isShown = () => areCovered(guids, hold);
  const followed = taken.then(async (isTaken) => {
    if (isTaken) await readLagging(devicesOf(screens), DeviceStoreKey.screenList, isShown);
    return isTaken && isShown();
  });
  const answer = within(LONGEST_WAIT_MS, followed).then(Boolean);
  coversAtom.set([...others, ...guids.map((guid) => ({ guid, hold, answer }))]);
  void answer.then(() => coversAtom.set(coversAtom.get().filter((cover) => cover.answer !== answer)));
}

/**
 * Waits until the freeze and black that were pressed before for these screens are to be seen there. False when one
 * has failed: then nothing new may go on air, since it would be seen.
 */
export function coversSettled(guids: readonly string[]): Promise<boolean> | true {
  const covers = coversAtom.get().filter(({ guid }) => guids.includes(guid));
  if (covers.length === 0) return true;
  const areShown = () => covers.every(({ guid, hold }) => areCovered([guid], hold));
  const areTaken = Promise.all(covers.map(({ answer }) => answer)).then((answers) => answers.every(Boolean));
  return Promise.race([areTaken, untilShown(DeviceStoreKey.screenList, areShown).then(() => areShown() || areTaken)]);
}
