import { SOFTWARE_ECT, SOFTWARE_VECKEYBOARD } from '../core/appConstants';
import { appLog, warnOf } from '../core/log';
import { getWindowRecord } from '../core/packagedConfig';
import { fillsDisplay, getBoundsInfo } from './createPageWindow';
import type { Shell } from './shell';

type Change = 'display-added' | 'display-removed';

/** Keeps the main window on its screen while displays are plugged in and out. */
export function followDisplays(shell: Shell): void {
  for (const change of ['display-added', 'display-removed'] as const) {
    shell.platform.events.on(change, () => onDisplayChange(shell, change).catch(warnOf(`[${change}]`)));
  }
}

async function onDisplayChange(shell: Shell, change: Change): Promise<void> {
  const { platform, configJson, runtimeAppName, mainWindow, splashInfo } = shell;
  const window = mainWindow.getLiveWindow();
  if (!window) return;
  const record = getWindowRecord(configJson, runtimeAppName) ?? {};
  const { area } = record;
  const displayCount = platform.getDisplays().length;
  const name = `窗口ID: ${mainWindow.windowType}`;

  if (change === 'display-added' && !area) {
    // The end of the splash shows the window. Until then there is nothing in it, and it would cover the splash.
    if (splashInfo.window) return;
    appLog.info(`[display-added] 无区域限制，直接显示窗口, ${name}`);
    await mainWindow.checkWindowDisplay(true, change);
    if (!fillsDisplay(shell, record)) return;
    // No operator can move a window in full screen. While its own screen was off, the system had it on another one.
    const { x, y } = getBoundsInfo(shell, record);
    return mainWindow.setPosition(x, y);
  }

  if (area !== undefined && displayCount > area && runtimeAppName !== SOFTWARE_ECT) {
    if (runtimeAppName === SOFTWARE_VECKEYBOARD) {
      // Closing the main window ends the application, and the console's supervisor starts it again on the new displays.
      appLog.info(`[${change === 'display-added' ? change : 'display-removed-destroy'}] 大画幅窗口销毁, ${name}`);
      return window.destroy();
    }
    appLog.info(`[${change}] mainWindow isVisible: ${window.isVisible()}`);
    if (!window.isVisible()) {
      appLog.info(`[${change}-show] 显示隐藏的窗口, ${name}`);
      await mainWindow.checkWindowDisplay(true, change);
    }
    await mainWindow.setBoundsPosition();
    appLog.info(`[${change}] get mainWindow: ${JSON.stringify((await window.getState()).bounds)}`);
  }

  if (change === 'display-removed' && displayCount <= 1 && area) {
    appLog.info(`[display-removed-hide] 屏幕数量不足，隐藏窗口, 屏幕数量: ${displayCount}, 区域: ${area}, ${name}`);
    await mainWindow.hide(change);
  }
}
