import { isEqual } from '../../../../web/common/isEqual';
import { RegionFlag } from '../../../../web/veskos/foundation/enums/deviceData';
import { findCause } from '../causes';
import type { MakeCheck, Step } from '../Stage';
import { isCreation, isLayerEdit } from './layerLives';
import { readStateLook } from './readLook';
import { BACKUP_CHOICE, findWish, REQUESTS } from './requests';

/** Takes a screen from air with all that it shows, which the keys DEL and that of the screen ask for. */
const DELETION = 'POST vexhub/screen/normal-delete';

/** Whatever changes what is on air has a press of its own, and comes only once for it. */
export const switchesWhenAsked: MakeCheck = ({ report }) => {
  /** What each step has asked for and not been given yet. */
  const wishes = new Map<Step | undefined, readonly string[]>();
  const note = (wish: string) => void wishes.set(findCause(), [...(wishes.get(findCause()) ?? []), wish]);

  function judge(wanted: string): void {
    const open = wishes.get(findCause()) ?? [];
    if (!open.includes(wanted)) report(`${wanted} that nobody asked for`);
    // One movement of the T-bar sends many requests.
    const rest = open.filter((wish) => wish !== wanted || wish === 'tbar');
    wishes.set(findCause(), rest);
  }

  return {
    onWish(wish) {
      note(wish);
      note(`${wish} by name`);
    },
    onChange(change) {
      const { request, isFromOther, before, after } = change;
      // The edits of layers are held to what was meant by a check of their own.
      // A setting may be sent again.
      if (!request || request === BACKUP_CHOICE || isFromOther || isCreation(change) || isLayerEdit(change)) return;
      if (request === DELETION && findCause()?.name === 'screen') return;
      const [was, is] = [before, after].map((state) => readStateLook(state, RegionFlag.PGM));
      if (!Object.values(REQUESTS).includes(request) && !isEqual(was, is))
        report(`the programme is changed by ${request}`);
    },
    onReply(name, isAccepted, _isByFault, body) {
      const wanted = findWish(name, body);
      // A device that was busy gets the same again.
      if (wanted && !isAccepted) note(wanted);
    },
    onSend(name, body) {
      const wanted = findWish(name, body);
      // While a device is away, a press also goes to the others, which it names.
      const isNamed = body.includes('"snList"');
      // The T-bar goes back by itself when others have switched during its move.
      if (wanted === 'tbar' && body.includes('"percent":0,')) return;
      // A press may send before the checks are told of it.
      if (wanted) setTimeout(judge, 0, isNamed ? `${wanted} by name` : wanted);
    },
  };
};
