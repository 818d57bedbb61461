import type { Clock } from '../../platform/clock';
import type { PlatformWindow } from '../../platform/index';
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
  /** A hidden window whose pages get the bridge. In development the pages have an origin of their own. */
  createChildWindow(record: WindowOptionsRecord, devOrigin?: string): PlatformWindow;
}

interface Opening {
  record: WindowOptionsRecord;
  url: string;
  devOrigin?: string;
  /** By default the page of the window is told when that enters or leaves full screen. */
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
    /** The last line of the window in the log. */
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
    window.loadURL(url).catch(warnOf('[子窗口] the page was not loaded:'));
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

  /** In front of the others, whatever has become of it. */
  bringUp = () =>
    this.control(async (window) => {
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

/** A record of the configuration with the options of a request on top. They never open it in full screen. */
export const mergeWindowRecord = (
  record: WindowOptionsRecord | undefined,
  options: WindowOptionsRecord = {},
): WindowOptionsRecord => ({ ...record, ...options, ...FULL_SCREEN_OPTIONS });
