import { relaunch } from '../core/back/crashHandler';
import { appLog, warnOf } from '../core/log';
import type { PlatformWindow } from '../platform/index';
import { BoundsStep } from '../utils/reviseBounds';
import type { Shell } from './shell';

/**
 * Serves further launches of the application: each brings the running one forward, or replaces it when it is beyond use.
 * One that comes during a quit is not served. It waits for the end of this process and then takes its place.
 */
export function registerSecondInstanceHandler(shell: Shell, started: Promise<void>): void {
  const { platform, quitting } = shell;
  let isUp = false;
  void started.then(() => (isUp = true));
  platform.events.on('second-instance', async (serve) => {
    if (quitting.signal.aborted) return;
    // The window that is coming up will do for both launches.
    const isVisible = isUp
      ? await activateExistingMainWindow(shell).catch(() => false)
      : await started.then(() => true);
    // The console may have ended meanwhile, or never have come up.
    if (quitting.signal.aborted) return;
    serve();
    if (!isVisible) await relaunchFromSecondInstance(shell, '窗口无法恢复');
  });
}

async function activateExistingMainWindow(
  { platform, mainWindow, splashInfo }: Shell,
  link = 'second-instance',
): Promise<boolean> {
  const window = mainWindow.getLiveWindow();
  if (!window) return false;
  if (window.isCrashed()) {
    appLog.warn('[second-instance] 渲染进程已崩溃，将 relaunch');
    return false;
  }

  const { isMinimized } = await window.getState();
  // A window that waits unseen behind the splash is not visible to the operator.
  const isVisible = window.isVisible() && !splashInfo.window;
  appLog.info(
    `[second-instance] 激活窗口, 窗口ID: ${mainWindow.windowType}, visible=${isVisible}, minimized=${isMinimized}`,
  );
  if (isMinimized) {
    appLog.info('[second-instance] 窗口已最小化，执行恢复操作');
    await window.restore();
  }

  const isLight = isVisible && !isMinimized;
  if (!isLight) {
    await splashInfo.requestDismiss(link);
    await mainWindow.checkWindowDisplay(true, link);
    if (!window.isVisible() && mainWindow.boundsStep !== BoundsStep.notShown) await window.show();
  }
  const isFocused = await focusMainWindow(window);
  // A dialog that the main window covers would seem lost, and its request would never end.
  for (const dialog of platform.dialogs.getWindows()) await dialog.focus().catch(warnOf('[second-instance]'));
  appLog.info(
    `[second-instance] ${isLight ? '轻量' : '完整'}激活完成, visible=${window.isVisible()}, focused=${isFocused}`,
  );
  return window.isVisible();
}

async function focusMainWindow(window: PlatformWindow): Promise<boolean> {
  const hasFocus = async () => (await window.getState()).isFocused;
  await window.focus().catch(warnOf('[second-instance] moveTop 失败:'));
  if (!window.isVisible() || (await hasFocus())) return hasFocus();

  // A system that keeps programs from taking the focus still lets a window on top have it.
  const steps = [window.setAlwaysOnTop(true), window.show(), window.focus(), window.setAlwaysOnTop(false)];
  await Promise.all(steps).catch(warnOf('[second-instance] 抢焦点失败:'));
  return hasFocus();
}

function relaunchFromSecondInstance({ platform, clock, quitting }: Shell, reason: string): Promise<void> {
  appLog.warn(`[second-instance] ${reason}，relaunch 新实例`);
  return relaunch(platform, clock, quitting);
}
