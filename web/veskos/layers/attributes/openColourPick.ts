import { noteLayerGesture } from '../actions/editsUnderWay';

interface ColourPick {
  end(): Promise<boolean>;
  settled: Promise<boolean>;
}

let openPick: ColourPick | undefined;

/**
 * Notes that the operator picks the colour of a key, during which the device shows a cursor in the picture. A take, a
 * load or a save ends the pick and waits until the device has taken the cursor away, which would go on air or into the
 * preset otherwise. `stop` ends the pick in the view.
 */
export function openColourPick(sn: string, stop: () => void, removeCursor: () => Promise<boolean>): void {
  let tellEnd: (isRemoved: boolean) => void;
  const settled = new Promise<boolean>((resolve) => {
    tellEnd = resolve;
  });
  const pick: ColourPick = {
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
  noteLayerGesture(pick, [sn]);
}

export const endColourPick = () => void openPick?.end();
