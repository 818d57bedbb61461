import { isLockHeld, waitForLock } from '../../platform/locks.mjs';
import { inProject } from './project.mjs';

/** The lock of the consoles that run from this project. One holds it, and the others wait for it until they end. */
export const CONSOLES_LOCK = inProject('dist/resources');

/** Tells that a console runs, whose pages and packages nobody may take away. */
export class ProjectInUse extends Error {
  message = 'A console runs from this project, which has changed since. Please quit it first.';
}

/**
 * Renews the packages or the build, unless they are up to date. Of several starts one does it while the others wait.
 * Fails with `ProjectInUse` while a console runs from here.
 */
export async function renew(isUpToDate, make) {
  if (isUpToDate()) return;
  const finished = new AbortController();
  const notice = setTimeout(
    () => console.log('Another start is preparing the console. Waiting until it has finished.'),
    1000,
  );
  await waitForLock(inProject('dist'), { signal: finished.signal });
  clearTimeout(notice);
  try {
    // Whoever has done it meanwhile has left nothing to do.
    if (isUpToDate()) return;
    if (await isLockHeld(CONSOLES_LOCK)) throw new ProjectInUse();
    await make();
  } finally {
    finished.abort();
  }
}
