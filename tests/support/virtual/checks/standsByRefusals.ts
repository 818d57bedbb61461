import { isEqual } from '../../../../web/common/isEqual';
import { A, B } from '../../showBench';
import { findCause } from '../causes';
import type { MakeCheck, Step } from '../Stage';
import { listChangedLayers } from './layerLives';

/** Steps that ask for several changes, of which one may be refused alone. */
const ASKS_OFTEN = /^(undo|move|holdStep)$/;

/** What was refused stays undone until the operator asks for it again. */
export const standsByRefusals: MakeCheck = ({ report, device }) => {
  let refused: Step | undefined;
  /** What the operator has asked for last. With that, the page also sends what an earlier step has left to do. */
  let latest: Step | undefined;
  /** The layers when the operator asked. */
  let before = new Map<string, unknown>();

  return {
    onStep(step) {
      // A hand that lets go asks for nothing new.
      if (step.by === 'fault' || step.name === 'letGo') return;
      latest = step;
      refused = undefined;
      before = new Map(
        [A, B].flatMap((sn) => device(sn).layerList.map((layer) => [`${sn} ${layer.layerId}`, layer] as const)),
      );
    },
    onReply(name, isAccepted) {
      const step = findCause();
      if (!isAccepted && name.includes('assess') && step === latest && !ASKS_OFTEN.test(step?.name ?? ''))
        refused = step;
    },
    onChange(change) {
      if (!refused || refused !== findCause() || !change.request) return;
      // What a drag has moved already goes back to its place.
      const changed = listChangedLayers(change).filter(({ name, is }) => !isEqual(is, before.get(name)));
      if (changed.length > 0) report('a change that was refused is carried out later', { request: change.request });
    },
  };
};
