import type { EventEmitter } from 'node:events';
import { uptime } from 'node:os';
import type { CancelTimer, Clock } from './clock';
import type { Display, PlatformEvents } from './index';

const LOOK_EVERY_MS = 1000;
/** A gap this long between two looks means that the machine slept. */
const SLEEP_GAP_SECONDS = 10;

interface Watch {
  clock: Clock;
  events: EventEmitter<PlatformEvents>;
  readDisplays(): Promise<Display[]>;
  /** The time since the machine started. It never jumps, unlike the time of day, and runs on during sleep. */
  readUptimeSeconds?: () => number;
}

/** Finds new displays and times of sleep by looking once a second, since a browser announces neither. */
export async function watchDesktop({ clock, events, readDisplays, readUptimeSeconds = uptime }: Watch) {
  let displays = await readDisplays();
  let lastUptime = readUptimeSeconds();
  let cancel: CancelTimer | undefined;
  const schedule = () => {
    cancel = clock.after(LOOK_EVERY_MS, look, { background: true });
  };

  async function look() {
    schedule();
    const gap = readUptimeSeconds() - lastUptime;
    lastUptime += gap;
    if (gap > SLEEP_GAP_SECONDS) {
      events.emit('power', 'suspend');
      events.emit('power', 'resume');
    }

    const found = await readDisplays().catch(() => displays);
    const added = found.length - displays.length;
    displays = found;
    if (added !== 0) events.emit(added > 0 ? 'display-added' : 'display-removed');
  }

  schedule();
  return { getDisplays: () => displays, stop: () => cancel?.() };
}
