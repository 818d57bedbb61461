import { accessSync, constants, existsSync, statSync } from 'node:fs';
import { isLockHeld, waitForLock } from '../../platform/locks.mjs';
import { inProject, succeeds } from './project.mjs';

/** The lock of the consoles that run from this project. One holds it, and the others wait for it until they end. */
export const CONSOLES_LOCK = inProject('dist/resources');

/** Tells why packages and build stay as they are. With the notice a start can go on from what there is. */
export class NotRenewed extends Error {
  constructor(message, notice) {
    super(message);
    this.notice = notice;
  }
}

/** Nobody may take the pages and packages of a running console away. */
const IN_USE = [
  'A console runs from this project, which has changed since. Please quit it first.',
  'The console that runs is older than its sources. The first start after its end brings it up to date.',
];
const OF_ANOTHER_USER = [
  'This project has to be prepared, and its files belong to another user. Please start it once as that user.',
  'This console is older than its sources. A start by the user to whom they belong brings it up to date.',
];

/**
 * Renews the folder of the packages or that of the build, unless it is up to date. Of several starts one does it while the
 * others wait. Fails with `NotRenewed` while a console runs from here, and for a user who may not write here.
 */
export async function renew(folder, isUpToDate, make) {
  if (isUpToDate()) return;
  if (!['', 'dist', 'node_modules'].every(mayWrite)) throw new NotRenewed(...OF_ANOTHER_USER);
  const finished = new AbortController();
  const notice = setTimeout(tellOfWait, 1000);
  await waitForLock(inProject('dist'), { signal: finished.signal });
  clearTimeout(notice);
  try {
    // Whoever has done it meanwhile has left nothing to do.
    if (isUpToDate()) return;
    if (await isLockHeld(CONSOLES_LOCK)) throw new NotRenewed(...IN_USE);
    // Any user of the machine may start what one has prepared, however strict that one's own files are.
    const ownMask = process.umask(0o022);
    await make().finally(() => {
      process.umask(ownMask);
      leaveToOwner(folder);
    });
  } finally {
    finished.abort();
  }
}

let isWaitTold = false;

/** Says once that this start waits, whatever it finds unfinished. */
function tellOfWait() {
  if (!isWaitTold) console.log('Another start is preparing the console. Waiting until it has finished.');
  isWaitTold = true;
}

/** Gives what root has made to the owner of the project, who could not renew it otherwise. */
function leaveToOwner(folder) {
  const { uid, gid } = statSync(inProject());
  if (process.getuid?.() === 0 && uid !== 0 && existsSync(inProject(folder)))
    succeeds('chown', ['-hR', `${uid}:${gid}`, folder]);
}

function mayWrite(folder) {
  try {
    if (existsSync(inProject(folder))) accessSync(inProject(folder), constants.W_OK);
    return true;
  } catch {
    return false;
  }
}
