import { logger } from '../../foundation/logging/logger';
import { Retries } from './Retry';

/**
 * How urgent a load is. In the foreground somebody waits for the data, so such a load comes before those in the
 * background.
 */
export type LoadMode = 'foreground' | 'background';

/**
 * How a load has ended. After "halfway" the device has given what a show needs, and another load has to read the rest.
 * After "incomplete" the device can be used, and what is still missing is tried again later. After "refused" trying
 * again is useless.
 */
export type LoadOutcome = 'halfway' | 'ready' | 'incomplete' | 'failed' | 'refused';

/** One load of one device, as far as the queue needs to know it. */
export interface DeviceLoad {
  mode: LoadMode;
  run(): Promise<LoadOutcome>;
  /** Stops the load. It stores nothing more from now on, and ends when its current request is answered. */
  cancel(): void;
}

interface Task {
  sn: string;
  mode: LoadMode;
  waiters: ((isReady: boolean) => void)[];
  /** Whether only the rest is left, which no show needs. */
  isHalfway: boolean;
}

/**
 * How many devices are loaded in the background at once. Each of these loads sends one request at a time, so one of the
 * three connections for loading stays free for the foreground.
 */
const BACKGROUND_LOADS = 2;

/**
 * The longest pause before a device is asked again for data that it can be operated without. Some devices refuse such
 * data for ever.
 */
const LONGEST_PAUSE_FOR_REST_MS = 300_000;

/**
 * Decides when each device is loaded. A device has one load at a time, and loads in the foreground come first. In the
 * background the devices that are needed first finish before the others begin. Of those, all give what a show needs
 * before any gives the rest.
 */
export class DeviceDataLoadScheduler {
  private pending: Task[] = [];
  private readonly running = new Map<string, DeviceLoad>();
  private readonly cancelled = new WeakSet<DeviceLoad>();
  private readonly replaced = new WeakSet<DeviceLoad>();
  private readonly retries = new Retries();

  constructor(
    private readonly createLoad: (sn: string, mode: LoadMode, isHalfway: boolean) => DeviceLoad,
    private readonly listNeededFirst: () => ReadonlySet<string>,
  ) {}

  /**
   * Asks for a load of a device. All who ask before the device's turn share one load. Resolves to true when the device
   * can be used after it.
   */
  request(sn: string, mode: LoadMode): Promise<boolean> {
    const result = new Promise<boolean>((settle) => this.add({ sn, mode, waiters: [settle], isHalfway: false }));
    const running = this.running.get(sn);
    if (mode === 'foreground' && running) running.mode = mode;
    this.pump();
    return result;
  }

  retryLater(sn: string, longestPauseMs?: number): void {
    this.retries.of(sn).later(() => this.request(sn, 'background'), longestPauseMs);
  }

  cancel(sn: string): void {
    const running = this.running.get(sn);
    if (running) this.cancelled.add(running);
    running?.cancel();
    this.retries.of(sn).reset();
    for (const task of this.pending) if (task.sn === sn) for (const settle of task.waiters) settle(false);
    this.pending = this.pending.filter((task) => task.sn !== sn);
  }

  /**
   * Stops the load of a device that has to be read anew. Whoever waits for it waits for the next load instead, which
   * the caller has to request: the device itself has not failed.
   */
  makeWay(sn: string): void {
    const running = this.running.get(sn);
    if (running) this.replaced.add(running);
    running?.cancel();
    this.retries.of(sn).reset();
  }

  private add(task: Task): void {
    const known = this.pending.find(({ sn }) => sn === task.sn);
    if (!known) {
      this.pending.push(task);
      return;
    }
    known.waiters.push(...task.waiters);
    known.isHalfway &&= task.isHalfway;
    if (task.mode === 'foreground') known.mode = task.mode;
  }

  private pump(): void {
    for (let task = this.findNext(); task; task = this.findNext()) {
      this.pending.splice(this.pending.indexOf(task), 1);
      void this.run(task);
    }
  }

  private findNext(): Task | undefined {
    const free = this.pending.filter(({ sn }) => !this.running.has(sn));
    const inBackground = [...this.running.values()].filter(({ mode }) => mode === 'background').length;
    const urgent = free.find(({ mode }) => mode === 'foreground');
    if (urgent || free.length === 0 || inBackground >= BACKGROUND_LOADS) return urgent;
    const neededFirst = this.listNeededFirst();
    const turnOf = ({ sn, isHalfway }: Task) => 2 * Number(!neededFirst.has(sn)) + Number(isHalfway);
    return free.reduce((first, task) => (turnOf(task) < turnOf(first) ? task : first));
  }

  private async run({ sn, mode, waiters, isHalfway }: Task): Promise<void> {
    const load = this.createLoad(sn, mode, isHalfway);
    this.running.set(sn, load);
    const outcome = await load.run().catch((error): LoadOutcome => {
      logger.error('[loadQueue] a load failed', { sn }, error);
      return 'failed';
    });
    this.running.delete(sn);

    const isCancelled = this.cancelled.has(load);
    const isReplaced = this.replaced.has(load);
    if (!isCancelled && (isReplaced || outcome === 'halfway')) {
      this.add({ sn, mode: load.mode, waiters, isHalfway: !isReplaced });
      this.pump();
      return;
    }
    if (!isCancelled && outcome === 'failed') this.retryLater(sn);
    else if (!isCancelled && outcome === 'incomplete') this.retryLater(sn, LONGEST_PAUSE_FOR_REST_MS);
    else if (!isCancelled && outcome === 'ready') this.retries.of(sn).succeed();
    for (const settle of waiters) settle(!isCancelled && (outcome === 'ready' || outcome === 'incomplete'));
    this.pump();
  }
}
