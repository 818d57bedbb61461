import type { Platform, PlatformWindow } from '../../platform/index';
import { appLog, warnOf } from '../log';
import type { WindowOptionsRecord } from '../packagedConfig';
import { restoreWindow } from './restoreWindow';

export interface WindowControlHost {
  platform: Platform;
  /** The main window of the application. Fails when there is none any more. */
  getMainWindow(): PlatformWindow;
  getWindowRecord(): WindowOptionsRecord | undefined;
  requestSplashDismiss(reason: string): Promise<void>;
}

/** The requests that act on the main window, whichever page sends them. */
export function createWindowHandlers({
  platform,
  getMainWindow: main,
  getWindowRecord,
  requestSplashDismiss,
}: WindowControlHost) {
  const openWindowFlags: Record<string, boolean> = { mvr: false, companion: false };

  async function winResize(half: boolean): Promise<void> {
    appLog.info(`[winResize] winOpenWindowState ${JSON.stringify(openWindowFlags)}`);
    if (openWindowFlags.mvr || openWindowFlags.companion) return;
    const { width: fullWidth, height } = getWindowRecord() ?? {};
    if (!fullWidth || !height) throw new Error('The configuration gives no size for this window.');

    const width = half ? Math.floor(fullWidth / 2) : fullWidth;
    appLog.info(`[窗口大小调整] winResize开始 - params: ${half}, 目标尺寸: ${fullWidth}x${height}`);
    appLog.info(`[窗口大小调整] winResize 设置窗口为${half ? '半屏' : '全屏'}模式 - 尺寸: ${width}x${height}`);
    const window = main();
    await window.setResizable(!half);
    await window.setFullScreen(!half);
    await window.setBounds({ width, height });
    await window.setContentSize(width, height);
    if (half) await fitAboveBottom(platform, window);
  }

  return {
    winMin: () => main().minimize(),
    winMax: () => main().setMaximized(true),
    winRestore: () => restoreWindow(main()),
    winClose: () => platform.quit(),
    winTop: (on: boolean) => main().setAlwaysOnTop(on),
    winFocus: () => main().focus(),
    winBlur: () => main().blur(),
    winDisableMouse: (ignore: boolean) => main().setIgnoreMouseEvents(ignore),
    winSetSize: (width: number, height: number) => main().setBounds({ width, height }),
    winResize,
    getFullScreenState: async () => (await main().getState()).isFullScreen,
    hideSplash: () => requestSplashDismiss('renderer-hideSplash'),

    /** Always answers yes: the platform has no way to forbid maximizing or to limit the size. */
    async winIsMaximizable() {
      return { isMaximizable: true, contentSize: (await main().getState()).contentSize, maximumSize: [0, 0] };
    },
    winOpenWindowState({ key, state }: { key: string; state: boolean }): void {
      openWindowFlags[key] = state;
      appLog.info(`[窗口控制] winOpenWindowState 状态设置为: ${key}: ${state}`);
    },
    setAccessibilitySupportEnabled(value: unknown) {
      const enabled = Boolean(value);
      platform.setAccessibilitySupportEnabled(enabled);
      appLog.info(`虚拟键盘${enabled ? '开启' : '关闭'}浏览器辅助功能`);
      return { success: true, enabled };
    },
  };
}

/**
 * Makes a window lower that reaches below its display. The title bar, which only full screen lacks, pushes a page of the
 * display's own height down by as much, and the controls at its lower edge would be out of reach.
 */
async function fitAboveBottom({ getDisplays }: Platform, window: PlatformWindow): Promise<void> {
  const { x, y, width, height } = (await window.getState()).bounds;
  const [middleX, middleY] = [x + width / 2, y + height / 2];
  const isBetween = (value: number, start: number, length: number) => value >= start && value < start + length;
  // One display may stand above another, so both directions count.
  const display = getDisplays().find(
    ({ bounds }) => isBetween(middleX, bounds.x, bounds.width) && isBetween(middleY, bounds.y, bounds.height),
  );
  const excess = display ? y + height - (display.bounds.y + display.bounds.height) : 0;
  if (excess > 0) await window.setBounds({ height: height - excess });
}

const SHORTCUTS: Record<string, { line: string; act(window: PlatformWindow): Promise<void> | undefined }> = {
  r: {
    line: 'The cache-friendly refresh shortcut key is triggered!',
    act: (window) => (window.getURL() ? window.reload({ ignoreCache: false }) : undefined),
  },
  5: { line: 'The forced refresh shortcut key is triggered!', act: (window) => window.reload({ ignoreCache: true }) },
  1: { line: 'open dev tools', act: (window) => window.openDevTools() },
};

/** Binds the Ctrl or Cmd shortcuts of the main window. */
export function shortcut(window: PlatformWindow): void {
  window.setShortcuts(Object.keys(SHORTCUTS));
  window.events.on('shortcut', (key) => {
    const entry = SHORTCUTS[key];
    if (!entry) return;
    appLog.info(entry.line);
    entry.act(window)?.catch(warnOf('[shortcut]'));
  });
}
