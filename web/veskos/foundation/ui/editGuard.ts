import { type ReactNode, useEffect } from 'react';
import { useDiscardGuard } from './DiscardGuard';
import { leaveAtom } from './leaveEdit';

/** Guards the changes of the editor that is open. Gives the question, for the editor to draw. */
export function useEditGuard(isEdited: boolean, onDiscard?: () => void): ReactNode {
  const { leave, question } = useDiscardGuard({ isEdited, onDiscard });
  useEffect(() => {
    const before = leaveAtom.get();
    leaveAtom.set({ leave });
    return () => leaveAtom.set(before);
  }, [leave]);
  return question;
}
