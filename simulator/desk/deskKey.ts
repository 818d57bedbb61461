import type { KeyFace } from './deskView';

/** A key without a command does nothing. */
export interface DeskKey extends KeyFace {
  command?: number;
  /** What it sends instead, right after DEL. */
  deleteCommand?: number;
  payload?: Record<string, unknown>;
}

export const listNotes = (notes: Record<string, unknown>) => Object.keys(notes).filter((note) => notes[note]);
