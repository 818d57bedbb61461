import { useState } from 'react';
import { isEqual } from '../../../common/isEqual';
import type { MergedSourceDraft } from '../../inputs/mergedSources/mergedSourceDraft';

interface Work {
  draft: MergedSourceDraft;
  /** The stored merged source at the time of the last change. */
  stored: MergedSourceDraft | undefined;
  isSaved?: true;
}

/** Whether two drafts would be saved alike. The active cell belongs to the work alone, and is not saved. */
const isSame = (draft: MergedSourceDraft, stored: MergedSourceDraft | undefined) =>
  isEqual({ ...draft, active: 0 }, stored);

/**
 * Gives the draft with what others have changed since. The name and the picture stay as they are stored, unless they were
 * edited here. A new source has no name, and so nothing to follow.
 */
function withNewest({ draft, stored: before }: Work, now: MergedSourceDraft | undefined): MergedSourceDraft {
  if (!before?.name || !now?.name || isEqual(before, now)) return draft;
  const name = draft.name === before.name ? now.name : draft.name;
  return { ...(isSame({ ...draft, name: before.name }, before) ? now : draft), name };
}

/**
 * Keeps what the operator does to a merged source until it is saved or left, also when another console changes the
 * stored one. Without unsaved changes the stored one shows. `stored` is the draft that a fresh start would give now.
 */
export function useMergedSourceDraft(stored: MergedSourceDraft | undefined) {
  const [work, setWork] = useState<Work>();
  const isKept = work && (isEqual(work.stored, stored) || !(work.isSaved || isSame(work.draft, work.stored)));
  const draft = isKept ? withNewest(work, stored) : stored;
  return {
    draft,
    isChanged: draft !== undefined && !isSame(draft, stored),
    change: (next: MergedSourceDraft) => setWork({ draft: next, stored }),
    /**
     * Ends the work after saving. The saved draft shows on until the device reports what it has made of it. What was
     * changed since stays unsaved.
     */
    endWork: () =>
      setWork((now) =>
        now && draft && isSame(withNewest(now, stored), { ...draft, active: 0 })
          ? { draft, stored, isSaved: true }
          : now,
      ),
    /** Forgets the draft. */
    discard: () => setWork(undefined),
  };
}
