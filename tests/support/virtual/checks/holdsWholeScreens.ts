import { OnOff } from '../../../../web/veskos/foundation/enums/screen';
import type { DeviceScreenInfo } from '../../../../web/veskos/foundation/types/screen';
import { A, B, MAIN } from '../../showBench';
import type { MakeCheck, Stage } from '../Stage';

const HOLDS: Record<string, { word: string; isOn(share: DeviceScreenInfo): boolean }> = {
  'POST vexhub/screen/ftb': { word: 'BLACK', isOn: ({ ftb }) => ftb.enable === OnOff.on },
  'POST vexhub/screen/freeze': { word: 'FREEZE', isOn: ({ freeze }) => freeze === OnOff.on },
};

const listShares = ({ service: { state } }: Stage) =>
  [A, B].flatMap((sn) => state.devices[sn]?.screenList.filter(({ guid }) => guid === MAIN) ?? []);

/** A screen of several devices that is black or frozen only by halves becomes so as a whole with the next press. */
export const holdsWholeScreens: MakeCheck = (stage) => ({
  onArrival(name, body) {
    const hold = HOLDS[name];
    const shares = listShares(stage);
    const isMixed = hold && shares.some(hold.isOn) && !shares.every(hold.isOn);
    const { ftb, freeze } = (body ?? {}) as { ftb?: { enable: OnOff }; freeze?: OnOff };
    if (isMixed && (ftb?.enable ?? freeze) === OnOff.off)
      stage.report(`a second press of ${hold.word} brings half a screen back`);
  },
});
