import type { Failure } from '../../api/client/serviceReply';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { loadSlots } from '../core/loadSlots';
import { Retry } from '../core/Retry';

/** Data that belongs to the project as a whole, such as its screens. */
export interface ProjectLoad {
  /**
   * Sends one request at a time, and stores nothing once `isCurrent` is false. Gives the reply that stood in its way,
   * and is then run again.
   */
  load(identify: string, isCurrent: () => boolean): Promise<Failure | undefined>;
  /** The project was closed, or another one is about to be opened. */
  clear(): void;
}

interface Entry extends ProjectLoad {
  retry: Retry;
  /** Counts the runs, so that only the newest may store. */
  run: number;
  failure?: Failure;
}

const entries = new Set<Entry>();

/**
 * Loads when a project is opened, when its devices change or come back, and after a lost connection. Gives the
 * function that ends it, whose `reload` is for a report that tells too little.
 */
export function keepLoaded(load: ProjectLoad): (() => void) & { reload(): Promise<void> } {
  const entry: Entry = { ...load, retry: new Retry(), run: 0 };
  entries.add(entry);
  void run(entry);
  const end = () => {
    stop(entry);
    entries.delete(entry);
  };
  return Object.assign(end, { reload: () => run(entry) });
}

export function reloadProjectData(): void {
  for (const entry of entries) void run(entry);
}

export function clearProjectData(): void {
  for (const entry of entries) {
    stop(entry);
    entry.clear();
  }
  publishFailure();
}

async function run(entry: Entry): Promise<void> {
  const identify = useProjectDeviceStore.getState().project?.identify;
  if (!identify) return;
  const ownRun = ++entry.run;
  const isCurrent = () => entry.run === ownRun;
  const failure = await loadSlots.use(async () => (isCurrent() ? entry.load(identify, isCurrent) : undefined), true);
  if (!isCurrent()) return;
  entry.failure = failure;
  publishFailure();
  if (failure) entry.retry.later(() => run(entry));
  else entry.retry.reset();
}

function stop(entry: Entry): void {
  entry.run++;
  entry.failure = undefined;
  entry.retry.reset();
}

function publishFailure(): void {
  useProjectDeviceStore.setState({ projectFailure: [...entries].find(({ failure }) => failure)?.failure });
}
