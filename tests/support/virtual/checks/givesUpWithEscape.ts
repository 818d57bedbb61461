import type { MakeCheck } from '../Stage';

/** Steps that change no layer by themselves. */
const HARMLESS = ['select', 'region', 'sourceTab'];

/** What was typed and then given up with Escape is never sent. */
export const givesUpWithEscape: MakeCheck = ({ report }) => {
  let isTyped = false;
  let isGivenUp = false;
  let escapedAtMs = 0;
  return {
    onStep({ by, name }) {
      if (by === 'fault') return;
      isGivenUp = (name === 'escape' && isTyped) || (isGivenUp && HARMLESS.includes(name));
      isTyped = /^type/.test(name);
      if (name === 'escape') escapedAtMs = performance.now();
    },
    onArrival(name, _body, sentAtMs) {
      // A slow request may hold what was typed into the field before. A colour pick ends by itself.
      const isLater = sentAtMs >= escapedAtMs;
      if (isGivenUp && isLater && /^PUT layers\/(?!select|cutout.color)/.test(name))
        report('what was given up with Escape is sent', name);
    },
  };
};
