import type { MakeCheck } from '../Stage';

const ASSESSMENT = /assess/;
const CHANGE =
  /^(PUT|POST|DELETE) (layers|interface|screen|vexhub\/layers)\b(?!.*(select|assess|preview|switch-effect|lock))/;

/** What was refused stays undone until the operator asks for it again. */
export const standsByRefusals: MakeCheck = ({ report }) => {
  /** How many changes the operator has asked for since all was quiet. Of several, one may be refused alone. */
  let wishCount = 0;
  let askedAtMs = -Infinity;
  let isRefused = false;
  return {
    onStep({ by, name }) {
      // A hand that lets go asks for nothing new.
      if (by !== 'fault' && name !== 'letGo') isRefused = false;
    },
    onWish(wish) {
      if (wish === 'select') return;
      if (performance.now() - askedAtMs > 600) wishCount = 0;
      wishCount++;
      askedAtMs = performance.now();
    },
    onReply(name, isAccepted) {
      if (!isAccepted && ASSESSMENT.test(name) && wishCount === 1) isRefused = true;
    },
    onArrival(name) {
      if (isRefused && CHANGE.test(name)) report('a change that was refused is carried out later', { name });
    },
  };
};
