/** Closes the window by calling `go`, either at once or after the operator has agreed to lose unsaved work. */
type LeaveGuard = (go: () => void) => void;

let guard: LeaveGuard | undefined;

/** Registers a check that runs before the window is closed. Gives the function that removes it. */
export function guardWindow(own: LeaveGuard): () => void {
  guard = own;
  return () => {
    if (guard === own) guard = undefined;
  };
}

export const leaveWindow: LeaveGuard = (go) => (guard ? guard(go) : go());

/**
 * Keeps the window open when the operator closes it by the desktop's own button, and does what the page's button does.
 * A tab may close unless work would be lost: the console goes on without it, and a reload looks the same from here.
 * Gives the function that ends it.
 */
export function askBeforeClosing(ask: () => unknown, isWorkLost: () => boolean): () => void {
  const hold = (event: Event) => (isWorkLost() || !window.desktopBridge?.config.isTab) && event.preventDefault();
  window.addEventListener('closing', hold);
  window.addEventListener('kept-open', ask);
  return () => {
    window.removeEventListener('closing', hold);
    window.removeEventListener('kept-open', ask);
  };
}
