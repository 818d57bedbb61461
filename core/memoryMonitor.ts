/*
 * A background timer takes a sample at each interval: process metrics are joined with window
 * titles and addresses by process id, compared with the previous sample for sudden growth, and
 * logged as one line of JSON. The cancel function of the pending timer doubles as the sign that
 * monitoring runs, so a sample still waiting for metrics when monitoring stops ends without
 * writing. Private byte counts carry over between samples, which is why a process can raise an
 * alert from its second sample on, not at its first.
 */
import { freemem, totalmem } from 'node:os';
import type { CancelTimer, Clock } from '../platform/clock';
import type { Platform, PlatformWindow, ProcessMetrics } from '../platform/index';
import { type Logger, messageOf } from './log';
import { formatBytes } from './tool/formatBytes';

const INTERVAL_MS = 5000;
const BYTES_PER_MB = 1024 ** 2;
const SPIKE_INCREASE_MB = 2048;
const SPIKE_SHARE_PERCENT = 80;

const PURPOSES: Record<string, string> = {
  Browser: '主进程',
  GPU: 'GPU 进程',
  Tab: '标签页/渲染进程',
  Renderer: '渲染进程',
};
const SERVICE_PURPOSES: Record<string, string> = {
  'network.mojom.NetworkService': '网络服务进程',
  'audio.mojom.AudioService': '音频服务进程',
};

/**
 * Number turns the text from toFixed back into a number, so the JSON holds 2048.46 rather than
 * "2048.46".
 */
const round = (value: number) => Number(value.toFixed(2));

/**
 * A type without an entry stands for itself, and an unlisted utility service shows its raw name
 * after a prefix, so new kinds of process stay recognizable in the log.
 */
export function getProcessPurpose({ type, serviceName }: Pick<ProcessMetrics, 'type' | 'serviceName'>): string {
  if (type !== 'Utility') return PURPOSES[type] ?? type ?? 'Unknown';
  return serviceName ? (SERVICE_PURPOSES[serviceName] ?? `服务进程: ${serviceName}`) : '工具进程';
}

/** Writes every five seconds how much memory the machine and each process of the application use. */
export class MemoryMonitor {
  private logger: Logger | undefined;
  private cancelNext: CancelTimer | undefined;
  private isSampling = false;
  private readonly lastPrivateBytes = new Map<number, number>();

  constructor(
    private readonly platform: Pick<Platform, 'getProcessMetrics' | 'getAllWindows'>,
    private readonly clock: Clock,
    private readonly readTotalMemory = totalmem,
  ) {}

  setLogger(logger: Logger): void {
    this.logger = logger;
  }

  start(mainProcess: Pick<NodeJS.Process, 'pid' | 'memoryUsage'>): void {
    // A second start replaces the pending timer, so two chains never run side by side.
    this.stop();
    const schedule = () => {
      this.cancelNext = this.clock.after(
        INTERVAL_MS,
        () => {
          // The next timer is set before sampling, so a slow or failing sample neither delays nor
          // breaks the chain.
          schedule();
          void this.sample(mainProcess);
        },
        { background: true },
      );
    };
    schedule();
    this.logger?.info('[Memory Monitor] Started monitoring memory usage every 5 seconds');
  }

  stop(): void {
    if (!this.cancelNext) return;
    this.cancelNext();
    this.cancelNext = undefined;
    this.logger?.info('[Memory Monitor] Stopped monitoring memory usage');
  }

  private async sample(mainProcess: Pick<NodeJS.Process, 'pid' | 'memoryUsage'>): Promise<void> {
    // A browser that is still busy with the last question must not be asked again.
    if (this.isSampling) return;
    // Set before the first await, so that a tick during the wait sees it. The finally block clears
    // it on the early return too.
    this.isSampling = true;
    const log = this.logger ?? { info: console.log, warn: console.error, error: console.error };
    try {
      const timestamp = new Date(this.clock.now()).toISOString();
      // If the metrics fail, the list is empty and the record still gives the figures of the
      // machine and the main process.
      const metrics = await this.platform.getProcessMetrics().catch((): ProcessMetrics[] => []);
      if (!this.cancelNext) return;
      const windows = getPidMetaMap(this.platform.getAllWindows());
      // Keeps the order of the metrics, because findSpikes matches the two lists by index.
      const browsers = metrics.map((entry) => describeProcess(entry, windows.get(entry.pid)));
      const total = this.readTotalMemory();
      const used = total - freemem();

      const alerts = this.findSpikes(metrics, browsers, total);
      if (alerts.length > 0) log.warn(`[Memory Spike] ${JSON.stringify({ timestamp, alerts })}`);

      const { rss, heapTotal, heapUsed, external, arrayBuffers = 0 } = mainProcess.memoryUsage();
      const own = { rss, heapTotal, heapUsed, external, arrayBuffers };
      const machine = { total: formatBytes(total), free: formatBytes(total - used), used: formatBytes(used) };
      const record = {
        timestamp,
        system: { memory: { ...machine, usagePercent: `${((used / total) * 100).toFixed(2)}%` } },
        application: { memory: formatAll(own), pid: mainProcess.pid },
        browsers,
        devTools: getDevToolsStatus(this.platform),
      };
      log.info(`[Memory Monitor] ${JSON.stringify(record)}`);
    } catch (error) {
      log.error(`[Memory Monitor Error] ${messageOf(error)}`);
    } finally {
      this.isSampling = false;
    }
  }

  private findSpikes(metrics: ProcessMetrics[], described: ReturnType<typeof describeProcess>[], total: number) {
    return metrics.flatMap(({ pid, type, memory }, index) => {
      // The metrics count in kilobytes, the machine's total in bytes.
      const now = (memory.privateBytes ?? 0) * 1024;
      const last = this.lastPrivateBytes.get(pid) ?? 0;
      this.lastPrivateBytes.set(pid, now);
      const increase = (now - last) / BYTES_PER_MB;
      const share = (now / total) * 100;
      // Passing either limit is enough; meeting it exactly is not. On a machine with 16 GB, growth
      // from 1 to 3.5 GB is 2560 MB and is reported, and 13 GB is 81.25 percent and is reported
      // even without growth. A process whose previous count is missing or zero is passed over.
      if (last <= 0 || (increase <= SPIKE_INCREASE_MB && share <= SPIKE_SHARE_PERCENT)) return [];
      const { processPurpose, title, url } = described[index] ?? {};
      return {
        pid,
        type,
        purpose: processPurpose,
        title,
        url,
        increaseMB: round(increase),
        fromMB: round(last / BYTES_PER_MB),
        toMB: round(now / BYTES_PER_MB),
        memoryUsagePercent: round(share),
        totalMemoryMB: round(total / BYTES_PER_MB),
      };
    });
  }
}

interface PageFacts {
  title?: string;
  url?: string;
  windowId?: number;
  webContentsId?: number;
}

/** A window and its page have the same id. */
function getPidMetaMap(windows: PlatformWindow[]): Map<number, PageFacts> {
  const facts = new Map<number, PageFacts>();
  for (const window of windows) {
    const pid = window.getProcessId();
    if (pid === undefined) continue;
    facts.set(pid, { title: window.getTitle(), url: window.getURL(), windowId: window.id, webContentsId: window.id });
  }
  return facts;
}

/**
 * The factor brings sizes to bytes first: 1 for those of the main process, 1024 for the kilobytes
 * of the metrics.
 */
const formatAll = (sizes: Record<string, number | undefined>, factor = 1) =>
  Object.fromEntries(Object.entries(sizes).map(([name, size = 0]) => [name, formatBytes(size * factor)]));

const describeProcess = (entry: ProcessMetrics, page: PageFacts = {}) => ({
  ...entry,
  memory: formatAll(entry.memory, 1024),
  processType: entry.type || 'Unknown',
  processPurpose: getProcessPurpose(entry),
  ...page,
});

/**
 * A failure in here becomes an error field, so the rest of the record is still written.
 */
function getDevToolsStatus({ getAllWindows }: Pick<Platform, 'getAllWindows'>) {
  try {
    const all = getAllWindows();
    const windows = all.flatMap((window) => {
      const devToolsMode = window.getDevToolsMode();
      if (!devToolsMode) return [];
      const [url, title] = [window.getURL().slice(0, 100), window.getTitle().slice(0, 50)];
      return { windowId: window.id, webContentsId: window.id, url, title, devToolsMode };
    });
    return { isOpen: windows.length > 0, windowCount: windows.length, totalWindows: all.length, windows };
  } catch (error) {
    return { isOpen: false, windowCount: 0, totalWindows: 0, windows: [], error: messageOf(error) };
  }
}
