import type { PlatformWindow } from '../../platform/index';

/** Brings a window back from the minimized state, else to the size that it had before it filled the display. */
export async function restoreWindow(window: PlatformWindow): Promise<void> {
  const { isMinimized, isFullScreen } = await window.getState();
  if (isMinimized) return window.restore();
  return isFullScreen ? window.setFullScreen(false) : window.setMaximized(false);
}
