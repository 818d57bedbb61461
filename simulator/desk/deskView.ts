import type { KeyMeaning } from '../model/desk/keys/keyMeaning';

export const KEY_AREAS = ['screens', 'layers', 'sources', 'presets', 'functions'] as const;

export type KeyArea = (typeof KEY_AREAS)[number];

export interface KeyFace extends Pick<KeyMeaning, 'label' | 'light' | 'notes'> {
  /** The place of the key in its area, counted from 1. */
  position: number;
  /** Whether the snapshot gave the object no key, so that the desk put it behind the others. */
  isUnplaced?: boolean;
}

export interface ControlFace {
  /** The attribute that the console has bound to the control. */
  boundTo?: string;
}

/** All that can be seen on the desk. */
export interface DeskView {
  /** The name of the small console. The service's own desk has none. */
  name?: string;
  /** How many snapshots have come since the simulator started. */
  snapshotCount: number;
  lastSnapshotAtMs?: number;
  /** Why no screen, layer, source or preset is shown. */
  darkness?: 'unbound' | 'noSnapshot' | 'emptySnapshot';
  keys: Record<KeyArea, KeyFace[]>;
  /** The title of each area, such as the screen whose layers it shows. */
  captions: Partial<Record<KeyArea, string>>;
  knobs: ControlFace[];
  faders: (ControlFace & { percent: number })[];
  /** The height of the T-bar, from its lower end. */
  tbarPercent: number;
}
