import type { MakeCheck } from '../Stage';

const CREATION = /^(PUT layers.create|POST vexhub.preset.create|POST vexhub.screen.normal-create)$/;

/** An answer that was lost is no reason to make a thing again by itself. */
export const makesNothingTwice: MakeCheck = ({ report }) => {
  let openCount = 0;
  return {
    onStep({ name }) {
      if (name === 'repetition') openCount++;
    },
    onWish(wish) {
      if (wish === 'create') openCount++;
    },
    onArrival(name) {
      if (CREATION.test(name) && --openCount < 0) report('something is made twice');
    },
  };
};
