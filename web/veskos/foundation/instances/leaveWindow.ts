/** Does at once what ends the window, or once the operator has agreed to lose what would get lost. */
type LeaveGuard = (go: () => void) => void;

let guard: LeaveGuard | undefined;

/** Has the page in view asked before its window is closed. Gives the function that ends it. */
export function guardWindow(own: LeaveGuard): () => void {
  guard = own;
  return () => {
    if (guard === own) guard = undefined;
  };
}

export const leaveWindow: LeaveGuard = (go) => (guard ? guard(go) : go());
