import { clamp } from '../../../common/clamp';
import { createAtom } from '../../foundation/stores/atom';
import type { EditorLayer } from '../../layers/editorTypes';

export type TransitionTiming =
  /** `startedAtMs` is of `performance.now()`. */
  | { kind: 'timed'; startedAtMs: number; durationMs: number }
  /** The T-bar, from 0 to 1. */
  | { kind: 'manual'; progress: number };

/** While it lasts, the programme window shows `outgoing` with `incoming` fading in over it, whatever the layer list says. */
export interface ScreenTransition {
  outgoing: readonly EditorLayer[];
  incoming: readonly EditorLayer[];
  timing: TransitionTiming;
}

/** By screen guid. */
export const transitionsAtom = createAtom<Readonly<Record<string, ScreenTransition | undefined>>>('transitions', {});

/** From 0 to 1. A timed transition rests at 1 until it is taken away. */
export function getTransitionProgress({ timing }: ScreenTransition, nowMs: number): number {
  if (timing.kind === 'manual') return timing.progress;
  return timing.durationMs > 0 ? clamp((nowMs - timing.startedAtMs) / timing.durationMs, 0, 1) : 1;
}
