// A note is what the switching block says of one action: that it failed, what it waits for, or how far it has come. It
// stands beside the keys, where the operator's hand is.

import { ownedBy } from '../../api/stores/owners';
import type { MessageId } from '../../foundation/messages/lookup';
import { createAtom } from '../../foundation/stores/atom';

/** The texts of the actions, as they begin a note. */
export const ACTION_TEXTS = {
  cut: 'switching-action-cut',
  take: 'switching-action-take',
  match: 'switching-action-match',
  preview: 'switching-action-preview',
  freeze: 'switching-action-freeze',
  unfreeze: 'switching-action-unfreeze',
  black: 'switching-action-black',
  unblack: 'switching-action-unblack',
  swap: 'switching-action-swap',
  tbar: 'switching-action-tbar',
  pgmEdit: 'switching-action-pgm-edit',
  load: 'switching-action-load',
  edit: 'switching-action-edit',
} satisfies Record<string, MessageId>;

export type SwitchingAction = keyof typeof ACTION_TEXTS;

export type NoteKind =
  | 'failed'
  /** The request was not answered, so nobody knows whether it was carried out. */
  | 'unconfirmed'
  | 'waiting'
  | 'working';

export interface ActionNote {
  kind: NoteKind;
  action: SwitchingAction;
  /** What the action is done to, such as the names of its screens. */
  object: string;
  /** Why it failed, or what it waits for. */
  reason?: string;
  /** How long the work takes from now, where that is known. */
  durationMs?: number;
}

/** The notes in view, the oldest first. An action has one at most. They name screens of the open project. */
export const actionNotesAtom = ownedBy('project', createAtom<readonly ActionNote[]>('action-notes', []));

/** Whether the notes are in view. The view that shows them writes it. @owner view */
export const areNotesShownAtom = createAtom('are-notes-shown', false);

/** Whether a note tells of what went wrong. It stays until the operator closes it or goes on. */
export const isPast = ({ kind }: ActionNote) => kind === 'failed' || kind === 'unconfirmed';

function removeNotes(isGone: (note: ActionNote) => boolean): void {
  const notes = actionNotesAtom.get();
  const left = notes.filter((note) => !isGone(note));
  if (left.length < notes.length) actionNotesAtom.set(left);
}

/** Removes the notes of what went wrong, or that one of them which the operator has read. */
export const forgetOutcomes = (read?: ActionNote) => removeNotes((note) => isPast(note) && (!read || note === read));

/** Begins an action. The outcomes of earlier ones are no longer shown, since the operator has gone on. */
export function beginAction(action: SwitchingAction, object: string) {
  forgetOutcomes();
  return openNote(action, object);
}

/** Opens the place for the notes of one action. The place holds one note at a time. */
export function openNote(action: SwitchingAction, object: string) {
  let own: ActionNote | undefined;
  const replaceOwn = (next: ActionNote | undefined) => {
    const others = actionNotesAtom.get().filter((note) => note !== own);
    if (next || others.length < actionNotesAtom.get().length) actionNotesAtom.set(next ? [...others, next] : others);
    own = next;
    return next;
  };
  return {
    /** Since when the operator waits for the action. */
    openedAtMs: performance.now(),
    /** Shows a note in place of the one before. */
    note: (kind: NoteKind, details: Pick<ActionNote, 'reason' | 'durationMs'> = {}) =>
      replaceOwn({ kind, action, object, ...details }),
    /** Removes the note when the action is over. What went wrong stays until the next action. */
    end: () => own && !isPast(own) && replaceOwn(undefined),
    /** Removes the note of a fault, because the action was carried out after all. */
    withdraw: () => replaceOwn(undefined),
  };
}
