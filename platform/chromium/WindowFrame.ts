import { setTimeout as delay } from 'node:timers/promises';
import type { Protocol } from 'puppeteer-core';
import type { Bounds } from '../index';
import type { BrowserSession } from './BrowserSession';

export type FrameMode = Protocol.Browser.WindowState;

const LOOK_EVERY_MS = 15;
const LOOKS_PER_STEP = 30;

/** Place and mode of a window on the desktop. */
export class WindowFrame {
  constructor(
    private readonly browser: BrowserSession,
    private readonly windowId: number,
  ) {}

  async read(): Promise<{ mode: FrameMode; bounds: Bounds }> {
    const { bounds } = await this.browser.send('Browser.getWindowBounds', { windowId: this.windowId });
    const { left = 0, top = 0, width = 0, height = 0, windowState = 'normal' } = bounds;
    return { mode: windowState, bounds: { x: left, y: top, width, height } };
  }

  /** Moves and sizes the window, and leaves it in its normal mode, the only one in which it can be placed. */
  async place({ x, y, width, height }: Partial<Bounds>): Promise<void> {
    const whole = (value?: number) => (value === undefined ? undefined : Math.round(value));
    await this.setMode('normal');
    await this.change({ left: whole(x), top: whole(y), width: whole(width), height: whole(height) });
  }

  async setContentSize(width: number, height: number): Promise<void> {
    if ((await this.read()).mode !== 'normal') return;
    await this.browser.send('Browser.setContentsSize', { windowId: this.windowId, width, height });
  }

  /**
   * The browser refuses most direct changes between modes, and a minimized window first returns to the mode that it
   * had. So the way may take several steps, through the normal mode.
   */
  async setMode(wanted: FrameMode): Promise<void> {
    let { mode } = await this.read();
    for (let step = 0; step < 3 && mode !== wanted; step++) {
      const isDirect = mode === 'normal' || (mode === 'maximized' && wanted === 'minimized');
      const next = await this.leave(mode, isDirect ? wanted : 'normal');
      // Without a window manager the mode never changes.
      if (next === mode) return;
      mode = next;
    }
  }

  /** Brings the window back from the minimized mode to the one before. */
  async restore(): Promise<void> {
    if ((await this.read()).mode === 'minimized') await this.leave('minimized', 'normal');
  }

  /** Asks for another mode and waits until it is there, since the window manager acts in its own time. */
  private async leave(from: FrameMode, windowState: FrameMode): Promise<FrameMode> {
    await this.change({ windowState });
    for (let look = 0; look < LOOKS_PER_STEP; look++) {
      const { mode } = await this.read();
      if (mode !== from) return mode;
      await delay(LOOK_EVERY_MS);
    }
    return from;
  }

  private change(bounds: Protocol.Browser.Bounds) {
    return this.browser.send('Browser.setWindowBounds', { windowId: this.windowId, bounds });
  }
}
