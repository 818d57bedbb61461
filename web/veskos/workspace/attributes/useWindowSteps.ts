import { useEffect, useState } from 'react';
import type { WindowEntry } from '../../layers/actions/layerAction';
import { sendLayerWindowChange } from '../../layers/actions/layerWindows';
import type { FormLayer } from '../../layers/attributes/positionFields';

/** Longer than the pause before a held key repeats. The wheel and the arrow keys tell no end of their own. */
const STEP_REST_MS = 700;

/** A run of steps in a number field is one gesture, and so one step of the undo. */
function createWindowSteps() {
  let run: { origins: readonly FormLayer[]; data: WindowEntry[]; timer: ReturnType<typeof setTimeout> } | undefined;

  function end(): void {
    if (!run) return;
    const { data, timer } = run;
    run = undefined;
    clearTimeout(timer);
    sendLayerWindowChange({ data, phase: 'stop' });
  }

  /** Every step starts from where the run began, so that rounding cannot wear a locked shape away. */
  function step(layers: readonly FormLayer[], toEntries: (origins: readonly FormLayer[]) => WindowEntry[]): void {
    const origins = run?.origins ?? layers;
    clearTimeout(run?.timer);
    run = { origins, data: toEntries(origins), timer: setTimeout(end, STEP_REST_MS) };
    sendLayerWindowChange({ data: run.data, phase: 'move' });
  }

  return { step, end };
}

export function useWindowSteps() {
  const [steps] = useState(createWindowSteps);
  useEffect(() => steps.end, [steps]);
  return steps;
}
