import type { AppRecord, PackagedConfig } from '../core/packagedConfig';
import type { RunProfile } from '../core/runProfile';
import type { Clock } from '../platform/clock';
import type { Platform, PlatformWindow } from '../platform/index';
import type { WindowData } from '../utils/windowData';

/** What the shell is given from outside. */
export interface ShellSetting {
  platform: Platform;
  clock: Clock;
  run: RunProfile;
  argv: readonly string[];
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
  readonly configJson: PackagedConfig;
  /** The `app` record, with the service addresses of this run. */
  readonly app: AppRecord;
  readonly runtimeAppName: string;
  /** Anything but the desktop: the maker's hardware console. */
  readonly isConsoleRuntime: boolean;
  readonly mainWindow: WindowData;
  readonly splashInfo: SplashInfo;
  /** Aborted when the quit sequence begins, which ends every wait of the start-up. */
  readonly quitting: AbortController;
  /** Makes the shell answer the bridge requests of a window's pages. */
  readonly serveBridge: (window: PlatformWindow) => void;
  ownsPrimaryInstance: boolean;
  /** This shell has tried to bring the device service up. */
  vexhubPcClientRegistered: boolean;
  /** Other than 0 once the shell has given up. */
  exitStatus: number;
}
