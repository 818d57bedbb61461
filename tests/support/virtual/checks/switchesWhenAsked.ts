import { isEqual } from '../../../../web/common/isEqual';
import { RegionFlag } from '../../../../web/veskos/foundation/enums/deviceData';
import type { MakeCheck, Wish } from '../Stage';
import { isCreation, isLayerEdit } from './layerLives';
import { readStateLook } from './readLook';
import { findWish, REQUESTS } from './requests';

/** Chooses another source for a layer, which is a setting and may be sent again. */
const BACKUP = 'PUT system/ctrl/source-backup';
/** Takes a screen from air with all that it shows, which the keys DEL and that of the screen ask for. */
const DELETION = 'POST vexhub/screen/normal-delete';
/** So long a press may wait before it is sent. */
const PATIENCE_MS = 6000;

/** Whatever changes what is on air has a press of its own, and comes only once for it. */
export const switchesWhenAsked: MakeCheck = ({ report }) => {
  let presses: { wish: Wish; atMs: number }[] = [];
  let screenKeyAtMs = -Infinity;

  function judge(wanted: Wish): void {
    const press = presses.find(({ wish, atMs }) => wish === wanted && performance.now() - atMs < PATIENCE_MS);
    if (!press) report(`${wanted} that nobody asked for`);
    // One movement of the T-bar sends many requests.
    if (wanted !== 'tbar') presses = presses.filter((one) => one !== press);
  }

  return {
    onKey(area) {
      if (area === 'screens') screenKeyAtMs = performance.now();
    },
    onWish(wish) {
      presses.push({ wish, atMs: performance.now() });
    },
    onChange(change) {
      const { request, isFromOther, before, after } = change;
      // The edits of layers are held to what was meant by a check of their own.
      if (!request || request === BACKUP || isFromOther || isCreation(change) || isLayerEdit(change)) return;
      if (request === DELETION && performance.now() - screenKeyAtMs < PATIENCE_MS) return;
      const [was, is] = [before, after].map((state) => readStateLook(state, RegionFlag.PGM));
      if (!Object.values(REQUESTS).includes(request) && !isEqual(was, is))
        report(`the programme is changed by ${request}`);
    },
    onSend(name, body) {
      const wanted = findWish(name, body);
      // A press may send before the checks are told of it.
      if (wanted) setTimeout(judge, 0, wanted);
    },
  };
};
