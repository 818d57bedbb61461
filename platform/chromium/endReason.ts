import { readFileSync } from 'node:fs';
import type { ProcessGone } from '../index';

/** What the browser says of a page's process, and the signals that end the browser itself. */
const REASONS: Record<string, ProcessGone['reason']> = {
  killed: 'killed',
  SIGKILL: 'killed',
  SIGTERM: 'killed',
  SIGINT: 'killed',
  SIGHUP: 'killed',
  oom: 'oom',
  'failed to launch': 'launch-failed',
};
/** How a process ends that the system has killed for lack of memory, or somebody by hand. */
const MAY_LACK_MEMORY = ['killed', 'SIGKILL'];

/**
 * Tells why a process has ended. Linux kills for lack of memory just as an operator does, and only its count of such
 * kills tells the two apart. Somebody wanted the one, while the other takes the console away in the middle of a show.
 */
export function createEndJudge(countMemoryKills = readMemoryKills) {
  let known = countMemoryKills();
  return (ending: string | null): ProcessGone['reason'] => {
    const reason = REASONS[ending ?? ''] ?? 'crashed';
    if (!MAY_LACK_MEMORY.includes(ending ?? '')) return reason;
    const before = known;
    known = countMemoryKills();
    return known > before ? 'oom' : reason;
  };
}

/** How many processes Linux has killed for lack of memory since it started. Other systems have no such count. */
function readMemoryKills(): number {
  try {
    return Number(/^oom_kill (\d+)$/m.exec(readFileSync('/proc/vmstat', 'utf8'))?.[1] ?? 0);
  } catch {
    return 0;
  }
}
