// Tells a window whether the page of another one runs. A page that crashes, closes or is reloaded cannot say so itself,
// but the browser then takes back the locks that it held.

export type PresentPage = 'console' | 'desk';

const lockOf = (page: PresentPage) => `vesko-${page}`;

/** The page holds its lock for as long as it lives. */
export function keepPresence(page: PresentPage): void {
  void navigator.locks?.request(lockOf(page), () => new Promise(() => {}));
}

/** Calls back once, when the page is not there, or no more. Gives the function that ends the wait. */
export function awaitAbsence(page: PresentPage, onAbsence: () => void): () => void {
  const waiting = new AbortController();
  navigator.locks
    ?.request(lockOf(page), { mode: 'shared', signal: waiting.signal }, () => {
      if (!waiting.signal.aborted) onAbsence();
    })
    // The only failure is that the wait was ended.
    .catch(() => {});
  return () => waiting.abort();
}
