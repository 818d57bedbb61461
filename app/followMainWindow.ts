/*
 * Ties the main window's events to the shell: first showing, closing, full screen and the page's
 * console. Once the window is ready, preShow runs to its end before the record's wishes for
 * staying on top and maximizing are applied. The other handlers mostly log, but closing also
 * clears the shared reference to the window and may end the application.
 */
import { SOFTWARE_DORAZI } from '../core/appConstants';
import { viewProcessMessage } from '../core/back/localTools';
import { fullScreenCb } from '../core/back/pageMessages';
import { appLog, warnOf } from '../core/log';
import type { WindowOptionsRecord } from '../core/packagedConfig';
import { createLogRateLimiter, getConsoleMessageLogLevel } from '../core/rendererLogRateLimiter';
import { pause } from '../platform/clock';
import type { PlatformWindow } from '../platform/index';
import { fillsDisplay } from './createPageWindow';
import type { Shell } from './shell';

const ERROR_LEVEL = 3;
/**
 * How a line of the page's own logger begins on the browser's console. Such lines are skipped here, because that logger
 * also sends each to the shell's log, whole and unlimited.
 */
const LOGGER_LINE = /^\[[\d-]+ [\d:.]+\] \[\w+\] \[[A-Z]+\]/;
const SMART_SCREEN_TOP_DELAY_MS = 1000;

export function followMainWindow(
  shell: Shell,
  window: PlatformWindow,
  ops: WindowOptionsRecord,
  preShow: () => Promise<void>,
): void {
  const { platform, app, clock, mainWindow } = shell;
  const { events } = window;
  const name = `窗口ID: ${mainWindow.windowType}`;

  // Listens once, so the record is applied a single time. If preShow fails, the record is not
  // applied and the error is logged.
  events.once('ready-to-show', () => {
    preShow()
      .then(() => applyWindowRecord(shell, window, ops))
      .catch(warnOf('[主窗口] ready-to-show:'));
  });
  events.on('close', () => {
    const facts = `runtime=${app.runtime}, isConsoleRuntime=${shell.isConsoleRuntime}, registered=${shell.vexhubPcClientRegistered}`;
    appLog.info(`[主窗口] on-close 触发(点击关闭按钮/系统关闭), ${facts}`);
  });
  events.on('closed', () => {
    appLog.info(`[主窗口] on-closed 已关闭, ${name}`);
    // Cleared so that later users of the shared reference do not get a closed window.
    mainWindow.data = undefined;
    // A splash without a main window would stay for ever.
    if (shell.splashInfo.window && !shell.quitting.signal.aborted) platform.quit();
  });
  events.on('hide', () => appLog.info(`[主窗口] on-hide 窗口已隐藏, ${name}`));
  events.on('show', () => appLog.info(`[主窗口] on-show 窗口已显示, ${name}`));
  events.on('full-screen', (isFullScreen) => fullScreenCb(window, isFullScreen));

  const limiter = createLogRateLimiter({ logger: appLog, label: 'console-message', reportStats: true, clock });
  events.on('console-message', (level, message, line) => {
    // The limiter comes last, so lines dropped for their level or their origin do not count
    // towards its limit.
    if (level !== ERROR_LEVEL || LOGGER_LINE.test(message) || !limiter.shouldLog(message)) return;
    appLog[getConsoleMessageLogLevel(level)](`[console message] line:${line} ${message}`);
  });
}

/**
 * The steps run one after another, and a failure skips the rest. The first needs an empty list of
 * upgrade processes: an undefined answer does not count as empty.
 */
async function applyWindowRecord(shell: Shell, window: PlatformWindow, ops: WindowOptionsRecord): Promise<void> {
  const { clock, tools } = shell;
  // An upgrade shows its progress in a window that must not be covered.
  if (ops.alwaysOnTop && (await viewProcessMessage('upgrade.exe', tools))?.length === 0) {
    appLog.info(`[mainWindow-alwaysOnTop] 设置窗口置顶: alwaysOnTop = ${ops.alwaysOnTop}`);
    await window.setAlwaysOnTop(true);
  }
  // With `max` set, a window on a computer is maximized here, while one that fills a console's
  // display is already in full screen.
  if (ops.max && !fillsDisplay(shell, ops)) {
    appLog.info('[mainWindow-maximize] 窗口最大化');
    await window.setMaximized(true);
  }
  if (ops.alwaysOnTop && ops.name === SOFTWARE_DORAZI) {
    appLog.info('[mainWindow-wisdom-top] 智慧屏窗口置顶设置');
    // This window is put on top again after a second, and then takes the focus.
    await pause(clock, SMART_SCREEN_TOP_DELAY_MS);
    await window.setAlwaysOnTop(true);
    await window.focus();
    appLog.info(`[mainWindow-wisdom-top] 智慧屏窗口置顶完成, 是否置顶: ${(await window.getState()).isAlwaysOnTop}`);
  }
}
