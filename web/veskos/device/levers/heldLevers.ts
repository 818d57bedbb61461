// Remembers which checks hold whose levers, for all windows. If a window dies or a desk leaves during a check, its
// levers are given back later.
import { pause } from '../../../common/pause';
import { CALIBRATION_OK_CODES, type ServiceReply, toFailure } from '../../api/client/serviceReply';
import type { Body } from '../../api/contract/index';
import { DEFAULT_REQUEST_TIMEOUT } from '../../foundation/config/requestConstants';
import { BarSendState } from '../../foundation/enums/deskConfig';
import { randomInt } from '../../foundation/ids/random';
import { pageStorage } from '../../foundation/storage/pageStorage';
import { retryUntilDone } from '../core/Retry';

const HELD_KEY = 'held-levers';

/**
 * After this time without a new note a check counts as dead. A living one makes the next a second after its request has
 * been answered, or after that has taken too long.
 */
const DEAD_AFTER_MS = DEFAULT_REQUEST_TIMEOUT + 2000;

/** The name of the service's own desk. A small console has its serial number. */
const OWN_LEVERS = 'own';

/** Whether a desk has taken a request about its levers. */
export const isTaken = ({ code }: ServiceReply) => CALIBRATION_OK_CODES.includes(code);

/** Gives the newest note of each check, by the name of its desk. Several remain when desks leave in their checks. */
const readLeverChecks = (): Map<string, string | undefined> =>
  new Map(
    pageStorage
      .getItem(HELD_KEY)
      ?.split(' ')
      .map((entry) => entry.split('=') as [string, string | undefined]),
  );

export const areLeversHeld = (miniSn = OWN_LEVERS) => readLeverChecks().has(miniSn);

function store(checks: ReturnType<typeof readLeverChecks>): void {
  if (checks.size > 0) pageStorage.setItem(HELD_KEY, [...checks].map((entry) => entry.join('=')).join(' '));
  else pageStorage.removeItem(HELD_KEY);
}

/** Notes that a check holds the levers of this desk, and gives the note. No two are the same. */
export function rememberHeldLevers(miniSn = OWN_LEVERS): string {
  const check = String(randomInt(2 ** 32));
  store(readLeverChecks().set(miniSn, check));
  return check;
}

/** Forgets the held levers of this desk. Those of others stay remembered. */
export function forgetHeldLevers(miniSn = OWN_LEVERS): void {
  const checks = readLeverChecks();
  checks.delete(miniSn);
  store(checks);
}

/**
 * Has levers act on the show again that the check of this note has held, since they would do nothing in the next one.
 * `setBarState` is tried until it works, or until there is another note: a living check gives them back at its own end.
 * Only a check that `isOver` for certain needs no time to show that it lives. Gives the function that ends it sooner.
 */
export function giveBackLevers(
  miniSn: string | undefined,
  check = readLeverChecks().get(miniSn ?? OWN_LEVERS),
  setBarState: (body: Body<'PUT vexhub/video-station/midi/bar-state'>) => Promise<ServiceReply>,
  isOver = false,
): () => void {
  const isLast = () => readLeverChecks().get(miniSn ?? OWN_LEVERS) === check;
  const untilDead = check && !isOver && pause(DEAD_AFTER_MS);
  return retryUntilDone(async () => {
    await untilDead;
    if (!isLast()) return true;
    const reply = await setBarState({ isNotSend: BarSendState.need });
    // A service without a desk may refuse, as there is nothing to free.
    if (!isTaken(reply) && (toFailure(reply)?.isUnanswered || areLeversHeld(miniSn))) return false;
    if (isLast()) forgetHeldLevers(miniSn);
    return true;
  });
}

/** The checks that held levers when this page started, by desk. @owner page */
let lost: ReturnType<typeof readLeverChecks> = new Map();

/** Notes the levers that are held at the start of a page. Later ones are given back by the windows that check them. */
export function noteLostLevers(): void {
  lost = readLeverChecks();
}

/**
 * Has `free` give back the levers of a small desk that were held at the start, because their window may have died. Call
 * this whenever the desk can be reached.
 */
export function freeLostLevers(miniSn: string, free: (check: string | undefined) => void): void {
  const check = lost.get(miniSn);
  if (lost.delete(miniSn)) free(check);
}
