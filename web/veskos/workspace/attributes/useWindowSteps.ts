import { useEffect, useState } from 'react';
import { STEP_REST_MS } from '../../../kit/form/useHand';
import type { LayerWindowEntry } from '../../device/geometry/layerWindow';
import type { FormLayer, PositionField } from '../../device/geometry/positionFields';
import { noteLayerGesture } from '../../layers/actions/editsUnderWay';
import { type LayerRef, refTo } from '../../layers/actions/layerRefs';
import { sendLayerWindowChange } from '../../layers/actions/layerWindows';

/** Gives the new window of each layer, in the same order. */
type ChangeWindows = (layers: readonly FormLayer[]) => readonly LayerWindowEntry[];

interface Run {
  origins: readonly FormLayer[];
  changes: Map<PositionField, ChangeWindows>;
  data: LayerWindowEntry[];
  refs: readonly LayerRef[];
  timer: ReturnType<typeof setTimeout>;
  /** Tells those who wait for the run, such as a take, that its last place is among the edits. */
  settle(): void;
}

/** Makes gestures of steps: a run of steps in the number fields is one gesture, and so one step of the undo. */
function createWindowSteps() {
  let run: Run | undefined;

  function end(): void {
    if (!run) return;
    const { data, refs, timer, settle } = run;
    run = undefined;
    clearTimeout(timer);
    sendLayerWindowChange({ data, phase: 'stop', refs });
    settle();
  }

  /** Tells the layer edits of the run. A take, an undo or a key of the desk then ends it where it is now. */
  function announce(layers: readonly FormLayer[]): () => void {
    let settle = () => {};
    const settled = new Promise<boolean>((resolve) => {
      settle = () => resolve(true);
    });
    const endRun = () => {
      end();
      return settled;
    };
    noteLayerGesture({ end: endRun, settled }, [...new Set(layers.map(({ sn }) => sn))]);
    return settle;
  }

  /**
   * Every step starts from where the run began, so that rounding cannot wear a locked shape away. What the run has done
   * to the other fields is done again, since two knobs may turn at once.
   */
  function step(layers: readonly FormLayer[], field: PositionField, change: ChangeWindows): void {
    const { origins, refs, changes, settle } = run ?? {
      origins: layers,
      refs: layers.map(refTo),
      changes: new Map<PositionField, ChangeWindows>(),
      settle: announce(layers),
    };
    clearTimeout(run?.timer);
    // The newest change is applied last: while the shape is locked, a new width changes the height too.
    changes.delete(field);
    changes.set(field, change);
    const moved = [...changes.values()].reduce((before, next) => {
      const entries = next(before);
      return before.map((layer, at) => ({ ...layer, window: entries[at]?.window ?? layer.window }));
    }, origins);
    const data = moved.map(({ sn, layerId, window }) => ({ sn, layerId, window }));
    run = { origins, refs, changes, data, settle, timer: setTimeout(end, STEP_REST_MS) };
    sendLayerWindowChange({ data, phase: 'move', refs });
  }

  return { step, end };
}

export function useWindowSteps() {
  const [steps] = useState(createWindowSteps);
  useEffect(() => steps.end, [steps]);
  return steps;
}
