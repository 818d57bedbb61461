import { newestOnly } from '../../../common/newestOnly';
import { cancelledReply, type Failure } from '../../api/client/serviceReply';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { loadSlots } from '../core/loadSlots';
import { Retry } from '../core/Retry';

/** How data of the project as a whole, such as its screens, is loaded and cleared. */
export interface ProjectLoad {
  /**
   * Loads the data with one request at a time, and stores nothing once `isCurrent` gives false. The result is the reply
   * that prevented the loading, if there is one; the data is then loaded again after a pause.
   */
  load(identify: string, isCurrent: () => boolean): Promise<Failure | undefined>;
  /** Removes the data. This is called when the project is closed, also when another one is opened in its place. */
  clear(): void;
}

interface Entry extends ProjectLoad {
  retry: Retry;
  /** Only the newest run may store. */
  runs: ReturnType<typeof newestOnly>;
  failure?: Failure;
}

const entries = new Set<Entry>(); // @owner request

/**
 * Loads data of the project whenever a project is opened, its devices change or come back, or the connection was lost.
 * Returns a function that stops this. That function has a method `reload`, for reports that announce a change without
 * containing it.
 */
export function keepLoaded(load: ProjectLoad): (() => void) & { reload(): Promise<Failure | undefined> } {
  const entry: Entry = { ...load, retry: new Retry(), runs: newestOnly() };
  entries.add(entry);
  void run(entry);
  const end = () => {
    stop(entry);
    entries.delete(entry);
    publishFailure();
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

/** Loads the data. Gives the failure, if there is one. */
async function run(entry: Entry): Promise<Failure | undefined> {
  const identify = useProjectDeviceStore.getState().project?.identify;
  if (!identify) return cancelledReply();
  const isCurrent = entry.runs.begin();
  const failure = await loadSlots.use(async () => (isCurrent() ? entry.load(identify, isCurrent) : undefined), true);
  if (!isCurrent()) return cancelledReply();
  entry.failure = failure;
  publishFailure();
  if (failure) entry.retry.later(() => run(entry));
  else entry.retry.reset();
  return failure;
}

function stop(entry: Entry): void {
  entry.runs.begin();
  entry.failure = undefined;
  entry.retry.reset();
}

function publishFailure(): void {
  useProjectDeviceStore.setState({ projectFailure: [...entries].find(({ failure }) => failure)?.failure });
}
