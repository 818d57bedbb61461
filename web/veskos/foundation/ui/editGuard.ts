import { type ReactNode, useEffect } from 'react';
import { createAtom } from '../stores/atom';
import { useDiscardGuard } from './DiscardGuard';

type Leave = (go: () => void) => void;

const guardAtom = createAtom<{ leave: Leave }>('edit-guard', { leave: (go) => go() });

/**
 * Does a step that closes or replaces what the page is editing, such as the choice of another screen. If that has
 * unsaved changes, the operator is first asked whether they may be lost.
 */
export const leaveEdit: Leave = (go) => guardAtom.get().leave(go);

/** Guards the changes of the editor that is open. Gives the question, for the editor to draw. */
export function useEditGuard(isEdited: boolean, onDiscard?: () => void): ReactNode {
  const { leave, question } = useDiscardGuard({ isEdited, onDiscard });
  useEffect(() => {
    const before = guardAtom.get();
    guardAtom.set({ leave });
    return () => guardAtom.set(before);
  }, [leave]);
  return question;
}
