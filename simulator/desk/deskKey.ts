import type { KeyFace } from './deskView';

/** A key without a command does nothing. */
export interface DeskKey extends KeyFace {
  command?: number;
  /** What it sends instead when it is held. */
  holdCommand?: number;
  /** What it sends instead, right after DEL. */
  deleteCommand?: number;
  /** What it sends instead, right after DEL was held. It deletes everything in its area. */
  clearCommand?: number;
  payload?: Record<string, unknown>;
}

export const listNotes = (notes: Record<string, unknown>) => Object.keys(notes).filter((note) => notes[note]);
