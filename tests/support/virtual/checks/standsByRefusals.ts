import { isEqual } from '../../../../web/common/isEqual';
import { A, B } from '../../showBench';
import type { MakeCheck } from '../Stage';
import { listChangedLayers } from './layerLives';

/** After so long without a wish, all that was asked for before is over. */
const QUIET_MS = 600;

/** What was refused stays undone until the operator asks for it again. */
export const standsByRefusals: MakeCheck = ({ report, device }) => {
  /** How many changes the operator has asked for since all was quiet. Of several, one may be refused alone. */
  let wishCount = 0;
  /** A button that is held asks again and again. */
  let isRepeating = false;
  let askedAtMs = -Infinity;
  let isRefused = false;
  /** The layers when the operator asked. */
  let before = new Map<string, unknown>();

  const readLayers = () =>
    new Map([A, B].flatMap((sn) => device(sn).layerList.map((layer) => [`${sn} ${layer.layerId}`, layer] as const)));

  return {
    onStep({ by, name }) {
      // A hand that lets go asks for nothing new.
      if (by !== 'fault' && name !== 'letGo') isRefused = false;
      if (by !== 'fault') isRepeating = name === 'holdStep';
    },
    onWish(wish) {
      if (wish === 'select' || wish === 'hold') return;
      if (performance.now() - askedAtMs > QUIET_MS) wishCount = 0;
      if (wishCount === 0) before = readLayers();
      wishCount++;
      askedAtMs = performance.now();
    },
    onReply(name, isAccepted) {
      if (!isAccepted && name.includes('assess') && wishCount === 1 && !isRepeating) isRefused = true;
    },
    onChange(change) {
      if (!isRefused || change.isFromOther || !change.request) return;
      // What a drag has moved already goes back to its place.
      const changed = listChangedLayers(change).filter(({ name, is }) => !isEqual(is, before.get(name)));
      if (changed.length > 0) report('a change that was refused is carried out later', { request: change.request });
    },
  };
};
