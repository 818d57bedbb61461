import { clamp } from '../../../common/clamp';
import type { Rectangle } from '../../../common/geometry/shapes';
import { createAtom } from '../../foundation/stores/atom';
import type { EditorLayer } from '../../layers/editorTypes';

export type TransitionTiming =
  /** `startedAtMs` is of `performance.now()`. */
  | { kind: 'timed'; startedAtMs: number; durationMs: number }
  /** The T-bar, from 0 to 1. */
  | { kind: 'manual'; progress: number };

/** A layer of the old look that becomes one of the new look, by way of all places between theirs. */
export interface LayerTravel {
  sn: string;
  fromId: number;
  toId: number;
  from: Rectangle;
  to: Rectangle;
  /** These two are shares of the whole effect, from 0 to 1. */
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

/** While it lasts, the programme window shows it, whatever the layer list says. */
export interface ScreenTransition extends LookChange {
  /** What the preview window shows meanwhile, when the two looks change places. */
  preview?: LookChange;
  timing: TransitionTiming;
}

/** By screen guid. */
export const transitionsAtom = createAtom<Readonly<Record<string, ScreenTransition | undefined>>>('transitions', {});

/** From 0 to 1. A timed transition rests at 1 until it is taken away. */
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
