// Tells a window whether the page of another one runs. A page that crashes, closes or is reloaded cannot say so itself,
// but the browser then takes back the locks that it held.

/**
 * A page whose presence can be asked for. The last one is there while the desk's window has unsaved changes of a
 * configuration.
 */
export type PresentPage = 'console' | 'desk' | 'companion-setting' | 'unsaved-layout';

const lockOf = (page: PresentPage) => `vesko-${page}`;

/**
 * Shows that a page is there, by a lock that it holds for as long as it lives. Gives the function that ends it sooner.
 */
export function keepPresence(page: PresentPage): () => void {
  let release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  void globalThis.navigator?.locks?.request(lockOf(page), () => held);
  return release;
}

export async function isPresent(page: PresentPage): Promise<boolean> {
  const locks = await globalThis.navigator?.locks?.query();
  return locks?.held?.some(({ name }) => name === lockOf(page)) ?? false;
}

/** How long a page may take to get its lock after it has said that it is there. */
const LOCKING_TIME_MS = 3000;
const RETRY_MS = 100;

/** Calls back once, when the page is not there, or no more. Gives the function that ends the wait. */
export function awaitAbsence(page: PresentPage, onAbsence: () => void): () => void {
  const waiting = new AbortController();
  const { signal } = waiting;
  const believedUntilMs = performance.now() + LOCKING_TIME_MS;

  function wait(): void {
    if (signal.aborted) return;
    globalThis.navigator?.locks
      ?.request(lockOf(page), { mode: 'shared', signal }, () => {
        if (performance.now() < believedUntilMs) setTimeout(wait, RETRY_MS);
        else if (!signal.aborted) onAbsence();
      })
      // The wait only fails when it was ended.
      .catch(() => {});
  }
  wait();
  return () => waiting.abort();
}
