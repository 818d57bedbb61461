import { findCause } from '../causes';
import type { MakeCheck, Step } from '../Stage';

/** What has a button or key that is greyed while it is impossible. FREEZE, BLACK and PGM EDIT are always tried. */
const OFFERED = /^POST vexhub\/(screen\/(cut|take)|preset\/(apply|create))$/;
/** So long the page may not know yet what somebody or something else has brought about. */
const UNSEEN_MS = 1000;

/** What the page lets the operator ask for, the devices can do. Their refusal would come when it is too late. */
export const offersWhatIsPossible: MakeCheck = ({ report, losesReports }) => {
  let surprisedAtMs = -Infinity;
  const pressedAtMs = new Map<Step | undefined, number>();
  /** Whether the page knew of everything at the press of the last such request, which may be sent and done much later. */
  let isInformed = false;
  let isBlind = false;
  return {
    onStep(step) {
      const { by, name } = step;
      pressedAtMs.set(step, performance.now());
      // What a strict device refuses beyond its duty, the page lets it judge.
      isBlind ||= losesReports() || name === 'strictDevices';
      // A project that was just opened has yet to be read.
      if (by === 'fault' || by === 'other' || name === 'reopenProject') surprisedAtMs = performance.now();
      // What another console asks for may overtake a request that is on its way.
      if (by === 'other') isInformed = false;
    },
    onSend(name) {
      if (OFFERED.test(name))
        isInformed = (pressedAtMs.get(findCause()) ?? performance.now()) - surprisedAtMs > UNSEEN_MS;
      // The operator may delete a preset whose load is still on its way.
      else if (name === 'POST vexhub/preset/delete') isInformed = false;
    },
    onReply(name, isAccepted, isByFault) {
      if (isAccepted || isByFault || isBlind || !OFFERED.test(name)) return;
      if (isInformed) report(`the page offers what the devices refuse: ${name}`);
    },
  };
};
