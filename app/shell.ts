import type { Worker } from 'node:worker_threads';
import type { ShellServices } from '../core/back/registry';
import type { MemoryMonitor } from '../core/memoryMonitor';
import type { AppRecord, PackagedConfig } from '../core/packagedConfig';
import type { RunProfile } from '../core/runProfile';
import type { SystemTools } from '../core/systemTools';
import type { Clock } from '../platform/clock';
import type { Platform, PlatformWindow } from '../platform/index';
import type { PageServerThread } from '../utils/staticResourceServer/index';
import type { WindowData } from '../utils/windowData';
import type { VexhubService } from './vexhubService';

/** What the shell is given from outside. */
export interface ShellSetting {
  platform: Platform;
  clock: Clock;
  run: RunProfile;
  argv: readonly string[];
  /** The operating system as the shell drives it; by default that of this machine. */
  tools?: SystemTools;
  /** Starts the thread that tests upgrade packages. */
  startWorker?(): Worker;
  /** Starts the thread that serves the pages. Without it they are served by the shell's own. */
  startPageServer?(): PageServerThread;
}

export interface SplashInfo {
  window?: PlatformWindow;
  /** Reveals the main window and ends the splash, once. */
  requestDismiss(reason?: string): Promise<void>;
  /** The application's page has loaded; from now on a quiet page ends the splash. */
  markWebLoaded(): void;
}

/** The state of the running shell, from the moment its configuration is read. */
export interface Shell extends ShellSetting {
  readonly tools: SystemTools;
  readonly configJson: PackagedConfig;
  /** The `app` record of the configuration, with the service addresses of this run. */
  readonly app: AppRecord;
  readonly runtimeAppName: string;
  /** The shell runs on the maker's hardware console. On a desktop that only plays one, `app.runtime` alone says so. */
  readonly isConsoleRuntime: boolean;
  readonly mainWindow: WindowData;
  readonly splashInfo: SplashInfo;
  /** Aborted when the quit sequence begins, which ends every wait of the start-up. */
  readonly quitting: AbortController;
  readonly services: ShellServices;
  readonly memoryMonitor: MemoryMonitor;
  /** Starts and stops the device service. Only the desktop has it. */
  vexhubService?: VexhubService;
  /** The thread that tests upgrade packages. It runs from the first main window until the last window closes. */
  worker?: Worker;
  /** Resolves to whether this is the application's one console, once another one has ended or served this launch. */
  ownsPrimaryInstance: Promise<boolean>;
  /** Whether this shell, or one before it, has tried to bring the device service up, and this one may have to stop it. */
  vexhubPcClientRegistered: boolean;
  /** The exit status of the process. It differs from 0 once the shell has given up. */
  exitStatus: number;
}
