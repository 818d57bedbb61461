import type { PlatformWindow } from '../../platform/index';
import { FULL_SCREEN_STATE, ShellMessage, type ShellToPage } from './bridgeProtocol';

/** Sends a message, which the page gets by its `msg` subscription of that name. A closed window gets nothing. */
export function sendToPage(window: PlatformWindow | undefined, name: string, content: unknown): void {
  if (window && !window.isDestroyed()) window.postMessage({ kind: 'message', name, content } satisfies ShellToPage);
}

export function sendMsgToRender(window: PlatformWindow, message: unknown, done?: () => void): void {
  sendToPage(window, ShellMessage.broadcast, message);
  done?.();
}

/** Tells a page of its window's full-screen state. Only on macOS does the page draw itself differently there. */
export function fullScreenCb(window: PlatformWindow, isFullScreen: boolean, system = process.platform): void {
  if (system === 'darwin') sendMsgToRender(window, { type: FULL_SCREEN_STATE, data: isFullScreen });
}
