import type { KeyMeaning } from '../model/desk/keys/keyMeaning';

export const KEY_AREAS = ['screens', 'layers', 'sources', 'presets', 'functions'] as const;

export type KeyArea = (typeof KEY_AREAS)[number];

export interface KeyFace extends Pick<KeyMeaning, 'label' | 'light' | 'notes'> {
  /** From 1, within its area. */
  position: number;
  /** The snapshot gave it no key of its own, so the desk put it behind the others. */
  isUnplaced?: boolean;
}

export interface ControlFace {
  /** The attribute that the console has bound to it. */
  boundTo?: string;
}

/** All that can be seen on the desk. */
export interface DeskView {
  /** Of the small console. The service's own desk has none. */
  name?: string;
  /** Since the simulator started. */
  snapshotCount: number;
  lastSnapshotAtMs?: number;
  /** Why no screen, layer, source or preset is shown. */
  darkness?: 'unbound' | 'noSnapshot' | 'emptySnapshot';
  keys: Record<KeyArea, KeyFace[]>;
  /** Whose layers, sources and effect the keys are about. */
  captions: Partial<Record<KeyArea, string>>;
  knobs: ControlFace[];
  faders: (ControlFace & { percent: number })[];
  /** From the lower end. */
  tbarPercent: number;
}
