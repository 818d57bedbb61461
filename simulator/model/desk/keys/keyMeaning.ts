import type { LayerSourceType } from '../../../../web/veskos/foundation/enums/source';

export type KeyLight = 'off' | 'on' | 'mixed' | 'preview' | 'programme';

/** What a key shows and does at present. Without a command it does nothing. */
export interface KeyMeaning {
  /** Absent on a free key. */
  label?: string;
  light: KeyLight;
  /** What else the snapshot says of it, in a word each. */
  notes: string[];
  /** Of the screen, layer, source or preset on it. */
  id?: string | number;
  sourceType?: LayerSourceType;
  command?: number;
  /** What it sends instead when it is held. */
  holdCommand?: number;
  /** What it sends instead, right after DEL. */
  deleteCommand?: number;
  /** What it sends instead, right after DEL was held. It deletes everything in its area. */
  clearCommand?: number;
  /** What it sends instead, right after BACKUP. */
  backupCommand?: number;
  payload?: Record<string, unknown>;
}

/** An object together with the positions that the snapshot asks for. The service takes a record without them too. */
export interface PlacedObject extends KeyMeaning {
  index: number[] | undefined;
}

/** The objects of one kind, and what a key does on which none of them lies. */
export interface ObjectKeys {
  objects: PlacedObject[];
  freeKeyCommand?: number;
}

export const listNotes = (notes: Record<string, unknown>) => Object.keys(notes).filter((note) => notes[note]);
