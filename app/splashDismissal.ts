import { appLog, warnOf } from '../core/log';
import type { CancelTimer } from '../platform/clock';
import type { PlatformWindow } from '../platform/index';
import type { Shell } from './shell';

export const SPLASH_QUIET_MS = 1200;
export const SPLASH_MAX_WAIT_MS = 15_000;

interface Gates {
  /** The page comes only after the service has answered; loads before that do not count. */
  waitsForService: boolean;
  /** The window is shown unseen behind the splash. Without it, only the page's own request ends the splash. */
  usesSplashPreShow: boolean;
}

/**
 * Ends the splash exactly once: when the page asks, when it has been quiet after loading, or when the cap runs out.
 * The result is to be called when the main window is first ready to show.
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
    // A quick page asks before the window is ready, and nothing would undo the opacity of 0 then.
    if (!usesSplashPreShow || dismissal) return dismissal;
    cancelCap = clock.after(SPLASH_MAX_WAIT_MS, () => fireSplashDismiss('hard-cap'));
    await Promise.all([window.setOpacity(0), window.setSkipTaskbar(true)]).catch(
      warnOf('[splash] 预显示 setOpacity0 失败:'),
    );
    await mainWindow.checkWindowDisplay(true, 'prep-opacity0');
  };
}

/** In this order there is no moment without a window and none with two taskbar entries. */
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
