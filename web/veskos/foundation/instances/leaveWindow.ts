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

/**
 * Keeps the window open when the operator closes it by the desktop's own button, and does what the page's button does.
 * Gives the function that ends it.
 */
export function askBeforeClosing(ask: () => unknown): () => void {
  const hold = (event: Event) => event.preventDefault();
  window.addEventListener('closing', hold);
  window.addEventListener('kept-open', ask);
  return () => {
    window.removeEventListener('closing', hold);
    window.removeEventListener('kept-open', ask);
  };
}
