export const KEY_AREAS = ['screens', 'layers', 'sources', 'presets', 'functions'] as const;

export type KeyArea = (typeof KEY_AREAS)[number];

export type KeyLight = 'off' | 'on' | 'mixed' | 'preview' | 'programme';

export interface KeyFace {
  /** From 1, within its area. */
  position: number;
  /** Absent on a free key. */
  label?: string;
  light: KeyLight;
  /** What else the snapshot says of it, in a word each. */
  notes: string[];
  /** The snapshot gave it no key of its own, so the desk put it behind the others. */
  isUnplaced?: boolean;
}

export interface ControlFace {
  /** The attribute that the console has bound to it. */
  boundTo?: string;
}

/** All that can be seen on the desk. */
export interface DeskView {
  /** Since the simulator started. */
  snapshotCount: number;
  lastSnapshotAtMs?: number;
  /** Why no screen, layer, source or preset is shown. */
  darkness?: 'noSnapshot' | 'emptySnapshot';
  keys: Record<KeyArea, KeyFace[]>;
  /** Whose layers, sources and effect the keys are about. */
  captions: Partial<Record<KeyArea, string>>;
  knobs: ControlFace[];
  faders: (ControlFace & { percent: number })[];
  /** From the lower end. */
  tbarPercent: number;
}
