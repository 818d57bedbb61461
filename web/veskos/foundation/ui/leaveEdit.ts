import { createAtom } from '../stores/atom';

type Leave = (go: () => void) => void;

/**
 * How to leave what the page is editing. An editor that may have unsaved changes puts its own way here, so that no rule
 * needs to load the dialog that asks.
 */
export const leaveAtom = createAtom<{ leave: Leave }>('leave-edit', { leave: (go) => go() });

/**
 * Does a step that closes or replaces what the page is editing, such as the choice of another screen. If that has
 * unsaved changes, the operator is first asked whether they may be lost.
 */
export const leaveEdit: Leave = (go) => leaveAtom.get().leave(go);
