import type { PlatformWindow } from '../../platform/index';

/** Brings a window back from the minimized state, else to the size that it had before it filled the display. */
export async function restoreWindow(window: PlatformWindow): Promise<void> {
  if ((await window.getState()).isMinimized) return window.restore();
  await window.setFullScreen(false);
  await window.setMaximized(false);
}
