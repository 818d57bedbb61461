import { ownedBy } from '../../api/stores/owners';
import { untilShown } from '../../device/core/confirmOnDevices';
import { HOLDS, type Hold, isOnAll } from '../../device/screenRules/commonState';
import { createAtom } from '../../foundation/stores/atom';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { within } from '../../foundation/utils/within';
import { LONGEST_WAIT_MS } from '../../layers/actions/editsUnderWay';
import { findScreens, guidsOf } from './switchTargets';

/** A screen's last press for freeze or black that is not answered yet. */
interface Cover {
  guid: string;
  hold: Hold;
  /** Whether the service has taken it. */
  answer: Promise<boolean>;
}

const coversAtom = ownedBy('project', createAtom<readonly Cover[]>('covers', []));

/**
 * Notes a press for freeze or black, which may be to cover what goes on air next. One that releases screens has no hold.
 * A lost answer does not hold up the show for longer than any press waits.
 */
export function noteCover(screens: readonly ScreenRecord[], hold: Hold | undefined, taken: Promise<boolean>): void {
  const guids = guidsOf(screens);
  const answer = within(LONGEST_WAIT_MS, taken).then(Boolean);
  const others = coversAtom.get().filter(({ guid }) => !guids.includes(guid));
  coversAtom.set([...others, ...(hold ? guids.map((guid) => ({ guid, hold, answer })) : [])]);
  void answer.then(() => coversAtom.set(coversAtom.get().filter((cover) => cover.answer !== answer)));
}

/**
 * Waits until the freeze and black that were pressed before for these screens are answered, or to be seen there. False when
 * that fails: then nothing new may go on air, since it would be seen.
 */
export function coversSettled(guids: readonly string[]): Promise<boolean> {
  const covers = coversAtom.get().filter(({ guid }) => guids.includes(guid));
  const areShown = () =>
    covers.every(({ guid, hold }) => findScreens([guid]).every((screen) => isOnAll(screen, HOLDS[hold])));
  const areTaken = Promise.all(covers.map(({ answer }) => answer)).then((answers) => answers.every(Boolean));
  return Promise.race([areTaken, untilShown(DeviceStoreKey.screenList, areShown).then(() => areShown() || areTaken)]);
}
