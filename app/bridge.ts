// Runs in every console page before the page's own scripts. The shell puts `link` and `start` in its scope.
import type { PageLink } from '../platform/index';
import { type BridgeStart, createBridge, type DesktopBridge } from './createBridge';

declare const link: PageLink;
declare const start: BridgeStart;

declare global {
  interface Window {
    /** Absent when the page runs in an ordinary browser. */
    readonly desktopBridge?: DesktopBridge;
  }
}

Object.defineProperty(window, 'desktopBridge', { value: createBridge(link, start), enumerable: true });
