import { logger } from '../../foundation/logging/logger';
import { Retry } from './Retry';

/** In the foreground somebody waits for the data. */
export type LoadMode = 'foreground' | 'background';

/** "incomplete" is ready, with something left to try again. "refused" does not get better by trying. */
export type LoadOutcome = 'ready' | 'incomplete' | 'failed' | 'refused';

export interface DeviceLoad {
  mode: LoadMode;
  run(): Promise<LoadOutcome>;
  /** It stores nothing more and ends with its next reply. */
  cancel(): void;
}

interface Task {
  sn: string;
  mode: LoadMode;
  waiters: ((isReady: boolean) => void)[];
}

/** Each sends one request at a time, which leaves one of the three loading connections to the foreground. */
const BACKGROUND_LOADS = 2;

/** One load at a time for each device, and those that somebody waits for first. */
export class DeviceDataLoadScheduler {
  private pending: Task[] = [];
  private readonly running = new Map<string, DeviceLoad>();
  private readonly cancelled = new WeakSet<DeviceLoad>();
  private readonly retries = new Map<string, Retry>();

  constructor(private readonly createLoad: (sn: string, mode: LoadMode) => DeviceLoad) {}

  /** Requests that come before the device's turn share one load. True when the device is ready after it. */
  request(sn: string, mode: LoadMode): Promise<boolean> {
    let task = this.pending.find((other) => other.sn === sn);
    if (!task) {
      task = { sn, mode, waiters: [] };
      this.pending.push(task);
    }
    if (mode === 'foreground') {
      task.mode = mode;
      const running = this.running.get(sn);
      if (running) running.mode = mode;
    }
    const { waiters } = task;
    const result = new Promise<boolean>((settle) => waiters.push(settle));
    this.pump();
    return result;
  }

  retryLater(sn: string): void {
    const retry = this.retries.get(sn) ?? new Retry();
    this.retries.set(sn, retry);
    retry.later(() => this.request(sn, 'background'));
  }

  cancel(sn: string): void {
    const running = this.running.get(sn);
    if (running) this.cancelled.add(running);
    running?.cancel();
    this.retries.get(sn)?.reset();
    for (const task of this.pending) if (task.sn === sn) for (const settle of task.waiters) settle(false);
    this.pending = this.pending.filter((task) => task.sn !== sn);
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
    return free.find(({ mode }) => mode === 'foreground') ?? (inBackground < BACKGROUND_LOADS ? free[0] : undefined);
  }

  private async run({ sn, mode, waiters }: Task): Promise<void> {
    const load = this.createLoad(sn, mode);
    this.running.set(sn, load);
    const outcome = await load.run().catch((error): LoadOutcome => {
      logger.error('[loadQueue] a load failed', { sn }, error);
      return 'failed';
    });
    this.running.delete(sn);

    const isCancelled = this.cancelled.has(load);
    if (!isCancelled && (outcome === 'failed' || outcome === 'incomplete')) this.retryLater(sn);
    else if (!isCancelled && outcome === 'ready') this.retries.get(sn)?.succeed();
    for (const settle of waiters) settle(!isCancelled && (outcome === 'ready' || outcome === 'incomplete'));
    this.pump();
  }
}
