import { useEffect, useState } from 'react';
import { STEP_REST_MS } from '../../../kit/form/useHand';
import type { LayerWindowEntry } from '../../device/geometry/layerWindow';
import type { FormLayer, PositionField } from '../../device/geometry/positionFields';
import { beginMove } from '../../layers/actions/layerWindows';

/** Gives the new window of each layer, in the same order. */
type ChangeWindows = (layers: readonly FormLayer[]) => readonly LayerWindowEntry[];

interface Run {
  origins: readonly FormLayer[];
  changes: Map<PositionField, ChangeWindows>;
  gesture: ReturnType<typeof beginMove>;
  timer?: ReturnType<typeof setTimeout>;
}

/** Makes gestures of steps: a run of steps in the number fields is one gesture, and so one step of the undo. */
function createWindowSteps() {
  let run: Run | undefined;

  function end(): void {
    clearTimeout(run?.timer);
    void run?.gesture.end();
    run = undefined;
  }

  /**
   * Every step starts from where the run began, so that rounding cannot wear a locked shape away. What the run has done
   * to the other fields is done again, since two knobs may turn at once.
   */
  function step(layers: readonly FormLayer[], field: PositionField, change: ChangeWindows): void {
    const isFirst = !run;
    run ??= { origins: layers, changes: new Map(), gesture: beginMove(layers) };
    const { origins, changes, gesture, timer } = run;
    clearTimeout(timer);
    // The newest change is applied last: while the shape is locked, a new width changes the height too.
    changes.delete(field);
    changes.set(field, change);
    const moved = [...changes.values()].reduce((before, next) => {
      const entries = next(before);
      return before.map((layer, at) => ({ ...layer, window: entries[at]?.window ?? layer.window }));
    }, origins);
    if (gesture.move(moved)) {
      run.timer = setTimeout(end, STEP_REST_MS);
      return;
    }
    // A take or an undo has ended the run.
    end();
    if (!isFirst) step(layers, field, change);
  }

  return { step, end };
}

export function useWindowSteps() {
  const [steps] = useState(createWindowSteps);
  useEffect(() => steps.end, [steps]);
  return steps;
}
