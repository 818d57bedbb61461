import { clamp } from '../../../common/clamp';
import type { Rectangle } from '../../../common/geometry/shapes';
import { ownedBy } from '../../api/stores/owners';
import { createAtom } from '../../foundation/stores/atom';
import type { EditorLayer } from '../../layers/editorTypes';

export type TransitionTiming =
  /** A transition that runs by itself. `startedAtMs` is a time of `performance.now()`. */
  | { kind: 'timed'; startedAtMs: number; durationMs: number }
  /** A transition that the T-bar moves, from 0 to 1. */
  | { kind: 'manual'; progress: number };

/** A layer of the old look that becomes one of the new look, by way of all places between theirs. */
export interface LayerTravel {
  sn: string;
  fromId: number;
  toId: number;
  from: Rectangle;
  to: Rectangle;
  /** When the layer begins to travel. This and `duration` are shares of the whole effect, from 0 to 1. */
  delay: number;
  duration: number;
  isEased: boolean;
}

/** One look that fades in over another. */
export interface LookChange {
  outgoing: readonly EditorLayer[];
  incoming: readonly EditorLayer[];
  travels?: readonly LayerTravel[];
}

/** What the programme window of a screen shows during a transition, whatever the layer list says. */
export interface ScreenTransition extends LookChange {
  /** What the preview window shows meanwhile, when the two looks change places. */
  preview?: LookChange;
  timing: TransitionTiming;
}

/** The running transitions, by screen guid. */
export const transitionsAtom = ownedBy(
  'project',
  createAtom<Readonly<Record<string, ScreenTransition | undefined>>>('transitions', {}),
);

/** How far a transition has come, from 0 to 1. One that runs by itself rests at 1 until it is taken away. */
export function getTransitionProgress({ timing }: ScreenTransition, nowMs: number): number {
  if (timing.kind === 'manual') return timing.progress;
  return timing.durationMs > 0 ? clamp((nowMs - timing.startedAtMs) / timing.durationMs, 0, 1) : 1;
}

/** Where a travelling layer is when the effect has come so far. */
export function getTravelWindow({ from, to, delay, duration, isEased }: LayerTravel, progress: number): Rectangle {
  // Rounding of the device's shares must not leave a layer short of its place at the end.
  const share = progress >= 1 || duration <= 0 ? Number(progress >= Math.min(delay, 1)) : (progress - delay) / duration;
  const linear = clamp(share, 0, 1);
  const way = isEased ? linear * linear * (3 - 2 * linear) : linear;
  const between = (name: keyof Rectangle) => from[name] + (to[name] - from[name]) * way;
  return { x: between('x'), y: between('y'), width: between('width'), height: between('height') };
}
