import type { MakeCheck } from '../Stage';

/** Steps that change no layer by themselves. */
const HARMLESS = ['select', 'region', 'sourceTab'];

/** What was typed and then given up with Escape is never sent. */
export const givesUpWithEscape: MakeCheck = ({ report }) => {
  let isTyped = false;
  let isGivenUp = false;
  return {
    onStep({ by, name }) {
      if (by === 'fault') return;
      isGivenUp = (name === 'escape' && isTyped) || (isGivenUp && HARMLESS.includes(name));
      isTyped = /^type/.test(name);
    },
    onArrival(name) {
      if (isGivenUp && /^PUT layers\/(?!select)/.test(name)) report('what was given up with Escape is sent', name);
    },
  };
};
