import { findCause } from '../causes';
import type { MakeCheck, Step } from '../Stage';

const CREATION = /^(PUT layers.create|POST vexhub.preset.create|POST vexhub.screen.normal-create)$/;

/** What is made, whatever number it gets. */
const describe = (name: string, body: unknown) =>
  name + JSON.stringify(body, (key, value) => (key === 'serial' ? undefined : value));

/** An answer that was lost is no reason to make a thing again by itself: each press makes it once. */
export const makesNothingTwice: MakeCheck = ({ report }) => {
  const made = new Map<string, (Step | undefined)[]>();
  return {
    onArrival(name, body) {
      if (!CREATION.test(name)) return;
      const thing = describe(name, body);
      const steps = made.get(thing) ?? [];
      if (steps.includes(findCause())) report('something is made twice', { thing });
      made.set(thing, [...steps, findCause()]);
    },
  };
};
