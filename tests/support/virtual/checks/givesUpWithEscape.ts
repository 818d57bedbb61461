import { findCause } from '../causes';
import type { MakeCheck, Step } from '../Stage';

/** Steps that change no layer by themselves. */
const HARMLESS = ['select', 'region', 'sourceTab'];

/** What was typed and then given up with Escape is never sent. */
export const givesUpWithEscape: MakeCheck = ({ report }) => {
  let typing: Step | undefined;
  /** The steps in which something was typed and given up, with nothing begun since. */
  let givenUp: readonly Step[] = [];
  return {
    onStep(step) {
      const { by, name } = step;
      if (by === 'fault') return;
      if (name === 'escape' && typing) givenUp = [typing, step];
      else if (!HARMLESS.includes(name)) givenUp = [];
      typing = /^type/.test(name) ? step : undefined;
    },
    onSend(name) {
      const cause = findCause();
      if (cause && givenUp.includes(cause) && /^PUT layers\/(?!select)/.test(name))
        report('what was given up with Escape is sent', name);
    },
  };
};
