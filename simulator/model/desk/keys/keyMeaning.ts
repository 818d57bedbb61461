import type { LayerSourceType } from '../../../../web/veskos/foundation/enums/source';

export type KeyLight = 'off' | 'on' | 'mixed' | 'preview' | 'programme';

/** What a key shows and does at present. Without a command it does nothing. */
export interface KeyMeaning {
  /** The text on the key. A free key has none. */
  label?: string;
  light: KeyLight;
  /** What else the snapshot says of the object, in a word each. */
  notes: string[];
  /** The id of the screen, layer, source or preset on the key. */
  id?: string | number;
  sourceType?: LayerSourceType;
  command?: number;
  /** The command that the key sends instead when it is held. */
  holdCommand?: number;
  /** The command that the key sends instead, right after DEL. */
  deleteCommand?: number;
  /** The command that the key sends right after DEL was held. It deletes everything in its area. */
  clearCommand?: number;
  /** The command that the key sends instead, right after BACKUP. */
  backupCommand?: number;
  payload?: Record<string, unknown>;
}

/** An object, with the positions that the snapshot asks for. The service also takes a record without them. */
export interface PlacedObject extends KeyMeaning {
  index: number[] | undefined;
}

/** The objects of one kind, and the command of keys on which none of them lies. */
export interface ObjectKeys {
  objects: PlacedObject[];
  freeKeyCommand?: number;
}

export const listNotes = (notes: Record<string, unknown>) => Object.keys(notes).filter((note) => notes[note]);
