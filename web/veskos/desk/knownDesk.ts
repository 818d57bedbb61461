import { ConfigManage } from '../foundation/config/runtimeConfig';
import { CONSOLE_RUNTIMES, isRuntimeIn } from '../foundation/config/runtimeGroups';
import { pageStorage, windowStorage } from '../foundation/storage/pageStorage';

/**
 * The entry in the page's storages that says that there is a desk. A desk tells that only once, and its lights must not
 * stand still after a reload of the page.
 */
const DESK_KNOWN_KEY = 'vesko:desk-known';

/** Whether there is a desk: that of a hardware console, or one that has told the page of itself. */
export const isDeskKnown = () =>
  isRuntimeIn(CONSOLE_RUNTIMES, ConfigManage.getCfg()?.runtime) || windowStorage.getItem(DESK_KNOWN_KEY) !== null;

export function noteDesk(): void {
  windowStorage.setItem(DESK_KNOWN_KEY, 'true');
  pageStorage.setItem(DESK_KNOWN_KEY, 'true');
}

export function dropDesk(): void {
  windowStorage.removeItem(DESK_KNOWN_KEY);
  pageStorage.removeItem(DESK_KNOWN_KEY);
}

/**
 * Remembers the desk in a tab that was closed and opened again, whose window storage is new. Any other new window belongs
 * to a new start of the console, and the desk may be gone.
 */
export function recallDesk(wasAway = false): void {
  if (wasAway && pageStorage.getItem(DESK_KNOWN_KEY) !== null) noteDesk();
  else if (windowStorage.getItem(DESK_KNOWN_KEY) === null) dropDesk();
}
