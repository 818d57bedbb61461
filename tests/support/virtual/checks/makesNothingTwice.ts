import type { MakeCheck } from '../Stage';

const CREATION = /^(PUT layers.create|POST vexhub.preset.create|POST vexhub.screen.normal-create)$/;
/** So long a press may wait before anything is made. */
const PATIENCE_MS = 6000;

/** What is made, whatever number it gets. */
const describe = (name: string, body: unknown) =>
  name + JSON.stringify(body, (key, value) => (key === 'serial' ? undefined : value));

/** An answer that was lost is no reason to make a thing again by itself. */
export const makesNothingTwice: MakeCheck = ({ report }) => {
  const wishedAtMs: number[] = [];
  const madeAtMs = new Map<string, number>();
  return {
    onWish(wish) {
      if (wish === 'create') wishedAtMs.push(performance.now());
    },
    onArrival(name, body) {
      if (!CREATION.test(name)) return;
      const thing = describe(name, body);
      const beforeMs = madeAtMs.get(thing);
      madeAtMs.set(thing, performance.now());
      if (beforeMs === undefined) return;
      const wishes = wishedAtMs.filter((atMs) => atMs > beforeMs - PATIENCE_MS);
      if (wishes.length < 2) report('something is made twice', { thing });
    },
  };
};
