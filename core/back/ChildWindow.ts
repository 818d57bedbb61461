import type { Clock } from '../../platform/clock';
import { LoadError, type PlatformWindow } from '../../platform/index';
import { appLog, messageOf, warnOf } from '../log';
import type { PackagedConfig, WindowOptionsRecord } from '../packagedConfig';
import { type WindowSlot, WindowSlotMap } from '../store';
import { fullScreenCb } from './pageMessages';
import { restoreWindow } from './restoreWindow';
import { cancelledResult } from './shellResult';

/** What the child windows need of the shell around them. */
export interface ChildWindowHost {
  clock: Clock;
  getConfig(): PackagedConfig;
  /** Makes a hidden window whose pages get the bridge. In development these pages have an origin of their own. */
  createChildWindow(record: WindowOptionsRecord, devOrigin?: string): PlatformWindow;
}

interface Opening {
  record: WindowOptionsRecord;
  url: string;
  devOrigin?: string;
  /** Whether the page is told when its window enters or leaves full screen; it is by default. */
  tellsFullScreen?: boolean;
  /** Runs before the window is shown. */
  prepare?(window: PlatformWindow): Promise<void>;
  onShown?(window: PlatformWindow): void;
}

/** The place of one secondary window, which is either empty or holds the open window. */
export class ChildWindow {
  private window: PlatformWindow | undefined;

  constructor(
    private readonly host: ChildWindowHost,
    private readonly slot: WindowSlot,
    /** What the log says once the window has closed. */
    private readonly closedLine: string,
  ) {}

  get live(): PlatformWindow | undefined {
    return this.window?.isDestroyed() ? undefined : this.window;
  }

  open(opening: Opening): PlatformWindow {
    const { record, url, devOrigin, tellsFullScreen = true } = opening;
    const window = this.host.createChildWindow(record, devOrigin);
    this.window = window;
    WindowSlotMap.set(this.slot, window.id);
    window.events.once('ready-to-show', () => void this.present(window, opening).catch(warnOf('[子窗口]')));
    window.events.on('closed', () => {
      if (this.window === window) this.window = undefined;
      WindowSlotMap.set(this.slot, null);
      appLog.info(this.closedLine, JSON.stringify(Object.fromEntries(WindowSlotMap)));
    });
    if (tellsFullScreen) window.events.on('full-screen', (isFullScreen) => fullScreenCb(window, isFullScreen));
    window.loadURL(url).catch((error) => {
      warnOf('[子窗口] the page was not loaded:')(error);
      // A window that the browser has not opened in time never gets its page, and would come up empty when asked for again.
      if (!(error instanceof LoadError)) void window.destroy();
    });
    return window;
  }

  private async present(window: PlatformWindow, { record, prepare, onShown }: Opening): Promise<void> {
    await window.setFullScreen(false);
    if (record.width && record.height) await window.setBounds({ width: record.width, height: record.height });
    await prepare?.(window);
    await window.show();
    // Some systems put a new window into full screen by themselves.
    if ((await window.getState()).isFullScreen) await window.setFullScreen(false);
    await window.focus();
    onShown?.(window);
  }

  minimize = () => this.control((window) => window.minimize());
  maximize = () => this.control((window) => window.setMaximized(true));

  restore = () => this.control(restoreWindow);

  /** Brings the window in front of the others, also out of the task bar. */
  bringUp = () =>
    this.control(async (window) => {
      await window.show();
      if ((await window.getState()).isMinimized) await window.restore();
      await window.focus();
    });

  close = () => this.control((window) => window.destroy());

  private control(act: (window: PlatformWindow) => Promise<void>): void {
    if (this.live) act(this.live).catch(warnOf('[子窗口]'));
  }
}

/** The answer when a window could not be opened. */
export function failedToOpen(link: string, error: unknown, message: string) {
  appLog.error(`${link} error`, messageOf(error));
  return { ...cancelledResult(), message };
}

/** Adds the query to the end of an address, as the pages expect it, also behind a route. */
export const withQuery = (url: string, query: Record<string, string | number>) =>
  `${url}?${Object.entries(query)
    .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
    .join('&')}`;

const FULL_SCREEN_OPTIONS = { fullscreenable: true, fullscreen: false };

/** A record of the configuration, overridden by a request's options. Neither opens the window in full screen. */
export const mergeWindowRecord = (
  record: WindowOptionsRecord | undefined,
  options: WindowOptionsRecord = {},
): WindowOptionsRecord => ({ ...record, ...options, ...FULL_SCREEN_OPTIONS });
