// Which step of a show has led to what happens now. Node.js keeps that through promises, and the virtual clock through
// timers, so that a check can ask for it wherever it hears of something.
import { AsyncLocalStorage } from 'node:async_hooks';
import type { Step } from './Stage';

const causes = new AsyncLocalStorage<Step | undefined>();

/** The step that has led to what happens now. What the page does by itself has none. */
export const findCause = () => causes.getStore();

/** Has all that follows from this count for the step. */
export const runFor = <Result>(step: Step | undefined, act: () => Result) => causes.run(step, act);

/** Has a function count for the step of now, whenever it is called. */
export function bindCause<Args extends unknown[], Result>(act: (...args: Args) => Result) {
  const step = findCause();
  return (...args: Args) => causes.run(step, act, ...args);
}
