import { appLog, warnOf } from '../core/log';
import type { CancelTimer } from '../platform/clock';
import type { PlatformWindow } from '../platform/index';
import type { Shell } from './shell';

export const SPLASH_QUIET_MS = 1200;
export const SPLASH_MAX_WAIT_MS = 15_000;

interface Gates {
  /** Whether the page comes only after the service has answered. Loads before that do not count. */
  waitsForService: boolean;
  /** Whether the window is shown unseen behind the splash. If not, only the page's own request ends the splash. */
  usesSplashPreShow: boolean;
}

/**
 * Ends the splash exactly once: when the page asks, when the page has been quiet after loading, or when the longest
 * wait is over. The function that it gives is to be called when the main window is first ready to show.
 */
export function setUpSplashDismissal(
  shell: Shell,
  window: PlatformWindow,
  { waitsForService, usesSplashPreShow }: Gates,
) {
  const { clock, mainWindow, splashInfo } = shell;
  let webLoadGateOpen = !waitsForService;
  let dismissal: Promise<void> | undefined;
  let cancelQuiet: CancelTimer | undefined;
  let cancelCap: CancelTimer | undefined;

  function fireSplashDismiss(reason = 'renderer'): Promise<void> {
    cancelQuiet?.();
    cancelCap?.();
    dismissal ??= dismissPcSplash(shell, `dismiss:${reason}`);
    return dismissal;
  }

  function restartQuietTimer(reason: string): void {
    if (!usesSplashPreShow || !webLoadGateOpen || dismissal) return;
    cancelQuiet?.();
    cancelQuiet = clock.after(SPLASH_QUIET_MS, () => fireSplashDismiss(reason));
  }

  window.events.on('did-start-loading', () => cancelQuiet?.());
  window.events.on('did-stop-loading', () => restartQuietTimer('load-quiet'));
  splashInfo.requestDismiss = fireSplashDismiss;
  splashInfo.markWebLoaded = () => {
    webLoadGateOpen = true;
    if (!window.isLoading()) restartQuietTimer('load-quiet-after-gate');
  };

  return async function preShow(): Promise<void> {
    // A quick page ends the splash before its window is ready. Nothing would undo an opacity of 0 after that.
    if (!usesSplashPreShow || dismissal) return dismissal;
    cancelCap = clock.after(SPLASH_MAX_WAIT_MS, () => fireSplashDismiss('hard-cap'));
    await Promise.all([window.setOpacity(0), window.setSkipTaskbar(true)]).catch(
      warnOf('[splash] 预显示 setOpacity0 失败:'),
    );
    await mainWindow.checkWindowDisplay(true, 'prep-opacity0');
  };
}

/** Shows the main window, then closes the splash. There is never no window, and never two taskbar entries. */
async function dismissPcSplash({ isConsoleRuntime, mainWindow, splashInfo }: Shell, link: string): Promise<void> {
  if (isConsoleRuntime) return;
  appLog.info(`[splash] ${link}`);
  await mainWindow.checkWindowDisplay(true, link);
  await mainWindow.getLiveWindow()?.setOpacity(1).catch(warnOf('[splash] setOpacity1 失败:'));

  const splash = splashInfo.window;
  splashInfo.window = undefined;
  await splash?.destroy();
  await mainWindow.getLiveWindow()?.setSkipTaskbar(false).catch(warnOf('[splash] setSkipTaskbar(false) 失败:'));
}
