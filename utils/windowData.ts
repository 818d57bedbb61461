import { SOFTWARE_DORAZI } from '../core/appConstants';
import { messageOf } from '../core/log';
import type { CancelTimer, Clock } from '../platform/clock';
import type { Bounds, PlatformWindow } from '../platform/index';
import { BoundsStep, type Placement } from './reviseBounds';

const GUARD_INTERVAL_MS = 1000;

interface Settings {
  appName: string;
  logEvent(line: string): void;
  getBoundsInfo(): Placement;
}

/**
 * Holds the main window and keeps it placed and shown while displays come and go. A `link` names the caller for the
 * log. No operation fails.
 */
export class WindowData {
  /** Where the window was last placed, or that it could not be shown. */
  boundsStep = BoundsStep.notShown;
  /** Whether the display guard is armed. */
  isOpen = false;

  private window: PlatformWindow | undefined;
  private appName = '';
  private logEvent: Settings['logEvent'] = () => {};
  private getBoundsInfo: Settings['getBoundsInfo'] | undefined;
  private cancelNextCheck: CancelTimer | undefined;

  constructor(private readonly clock: Clock) {}

  get windowType(): string {
    return this.appName;
  }

  get data(): PlatformWindow | undefined {
    return this.window;
  }

  set data(window: PlatformWindow | undefined) {
    this.window = window;
    this.logEvent(`[主窗口] ${window ? '已设置' : '已释放'}: ${this.appName}`);
  }

  getLiveWindow = () => (this.window?.isDestroyed() ? undefined : this.window);

  setData({ appName, logEvent, getBoundsInfo }: Partial<Settings>): void {
    this.appName = appName || this.appName;
    this.logEvent = logEvent ?? this.logEvent;
    this.getBoundsInfo = getBoundsInfo ?? this.getBoundsInfo;
  }

  isWindow(link: string): boolean {
    if (!this.window) this.logEvent(`[主窗口] 是否存在: ${link} ${this.appName}`);
    return this.window !== undefined;
  }

  /** Looks every second, once armed by `isOpen`, until it has shown the window or finds it minimized. */
  async checkWindowDisplay(isOpen: boolean, link: string): Promise<void> {
    this.isOpen ||= isOpen;
    if (!this.window || !this.isOpen) return;
    await this.withWindow(link, async (window) => {
      if ((await window.getState()).isMinimized) return;
      if (!window.isVisible()) await this.show(`${link}-checkWindowDisplay`);

      this.cancelNextCheck?.();
      if (!this.isOpen) return;
      this.cancelNextCheck = this.clock.after(GUARD_INTERVAL_MS, () => this.checkWindowDisplay(false, link), {
        background: true,
      });
    });
  }

  show(link: string): Promise<void> {
    return this.withWindow(link, async (window) => {
      const hadNoDisplay = this.boundsStep === BoundsStep.notShown;
      await this.setBoundsPosition();
      if (hadNoDisplay) return;

      this.logEvent(`[主窗口] 打开: ${link} ${this.windowType}`);
      if (window.isVisible() || this.boundsStep === BoundsStep.notShown) return;
      this.isOpen = false;
      await window.show();
    });
  }

  hide(link: string): Promise<void> {
    return this.withWindow(link, async (window) => {
      this.logEvent(`[主窗口] 隐藏: ${link} ${this.windowType} ${window.isVisible()}`);
      if (!window.isVisible()) return;
      await window.hide();
      // The smart screen never stays hidden while a display can show it.
      if (this.appName === SOFTWARE_DORAZI) await this.checkWindowDisplay(true, link);
    });
  }

  async setBoundsPosition(): Promise<void> {
    if (!this.window || !this.getBoundsInfo) return;
    const placement = this.getBoundsInfo();
    this.boundsStep = placement.boundsStep;
    if (placement.boundsStep === BoundsStep.notShown) return;
    await this.setBounds(placement);
    await this.setPosition(placement.x, placement.y);
  }

  /** Moves or sizes the window. Numbers that are missing stay as they are. */
  setBounds(bounds: Partial<Bounds>): Promise<void> {
    return this.withWindow('setBounds', (window) => {
      this.logEvent(`[主窗口] setBounds: ${JSON.stringify(bounds)}`);
      const { x, y, width, height } = bounds;
      return window.setBounds({ x, y, width, height });
    });
  }

  async setPosition(x: number | undefined, y: number | undefined): Promise<void> {
    if (!this.window || x === undefined || y === undefined) return;
    await this.withWindow('setPosition', async (window) => {
      const { bounds } = await window.getState();
      if (bounds.x === x && bounds.y === y) return;
      this.logEvent(`[主窗口] setPosition: x-${x}, y-${y}`);
      await window.setBounds({ x, y });
    });
  }

  private async withWindow(link: string, act: (window: PlatformWindow) => Promise<void>): Promise<void> {
    if (!this.isWindow(link) || !this.window) return;
    await act(this.window).catch((error) => this.logEvent(`[主窗口] ${link} 失败: ${messageOf(error)}`));
  }
}
