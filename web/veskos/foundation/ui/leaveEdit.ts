import { createAtom } from '../stores/atom';

type Leave = (go: () => void) => void;

/**
 * How the open editor is left. Without one, a step is simply done. An editor that may have unsaved changes puts its own
 * question here with `useEditGuard`, so that whoever calls `leaveEdit` needs no dialog.
 */
export const leaveAtom = createAtom<{ leave: Leave }>('leave-edit', { leave: (go) => go() });

/**
 * Does a step that closes or replaces the open editor, such as the choice of another screen. If the editor has unsaved
 * changes, the operator is first asked whether they may be lost, and the step is only done if so.
 */
export const leaveEdit: Leave = (go) => leaveAtom.get().leave(go);
