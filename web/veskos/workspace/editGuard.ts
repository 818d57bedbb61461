import { type ReactNode, useEffect } from 'react';
import { createAtom } from '../foundation/stores/atom';
import { useDiscardGuard } from '../foundation/ui/DiscardGuard';

type Leave = (go: () => void) => void;

const guardAtom = createAtom<{ leave: Leave }>('edit-guard', { leave: (go) => go() });

/**
 * Does a step that closes or replaces what is being edited in the place of the canvas. If that holds changes which were not
 * saved, the operator is first asked whether they may be lost.
 */
export const leaveEdit: Leave = (go) => guardAtom.get().leave(go);

/** Guards the changes of the editor that is open. Gives the question, for the editor to draw. */
export function useEditGuard(isEdited: boolean): ReactNode {
  const { leave, question } = useDiscardGuard({ isEdited });
  useEffect(() => {
    const before = guardAtom.get();
    guardAtom.set({ leave });
    return () => guardAtom.set(before);
  }, [leave]);
  return question;
}
