import { readAnswer, sendOnce } from '../../api/changes/confirmChange';
import { repeatChange } from '../../api/changes/repeatChange';
import type { ChangeReply, Failure } from '../../api/client/serviceReply';
import { atEnd } from '../../api/stores/owners';
import { OnOff } from '../../foundation/enums/screen';
import { noteLayerGesture } from '../actions/editsUnderWay';

interface ColourPick {
  isInPicture: true;
  end(): Promise<boolean>;
  settled: Promise<boolean>;
}

let openPick: ColourPick | undefined; // @owner view

/**
 * Notes that the operator picks the colour of a key, during which the device shows a cursor in the picture. A take, a
 * load or a save ends the pick and waits until the device has taken the cursor away, which would go on air or into the
 * preset otherwise. `stop` ends the pick in the view. The devices are those that may show the picture.
 */
export function openColourPick(
  snList: readonly string[],
  stop: () => void,
  removeCursor: () => Promise<boolean>,
): void {
  let tellEnd: (isRemoved: boolean) => void;
  const settled = new Promise<boolean>((resolve) => {
    tellEnd = resolve;
  });
  const pick: ColourPick = {
    isInPicture: true,
    settled,
    end() {
      if (openPick !== pick) return settled;
      openPick = undefined;
      stop();
      void removeCursor().then(tellEnd);
      return settled;
    },
  };
  openPick = pick;
  noteLayerGesture(pick, snList);
}

/** The requests that show a cursor and have no answer yet. @owner request */
const showing = new Set<Promise<unknown>>();

/** Waits until the devices have answered what shows a cursor now. Only then do their layers tell where all cursors are. */
export const untilCursorsShown = (): Promise<unknown> => Promise.allSettled(showing);

/**
 * Sends a request that shows the cursor of a pick, or takes it away. Gives the failure, or the answer with the colour
 * under a cursor that is shown. The one that takes it away leaves at once, since the page may be closing, and again until
 * it is taken, or its picture is gone. If it may have overtaken one that shows the cursor, it is sent once more.
 */
export async function sendCursorRequest<Data>(
  enable: OnOff,
  send: () => Promise<ChangeReply<Data>>,
  isThere: () => boolean = () => true,
): Promise<{ failure?: Failure; answer?: Data }> {
  if (enable === OnOff.on) {
    const request = send();
    showing.add(request);
    const failure = await sendOnce(request);
    showing.delete(request);
    return { failure, answer: await readAnswer(request) };
  }
  const overtaken = [...showing];
  // The cursor is on air, and must go even after its project.
  const remove = () => repeatChange(send, { untilTaken: true, isStillMeant: isThere });
  const failure = await remove();
  if (overtaken.length === 0) return { failure };
  await Promise.allSettled(overtaken);
  return { failure: await remove() };
}

export const findColourPick = () => openPick;

export const endColourPick = () => void openPick?.end();

// Its device goes on with the show, and would keep the cursor. The page still knows the layers in this moment.
atEnd('device', endColourPick);
