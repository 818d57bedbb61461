import { CONSOLE_MAIN_APP, SOFTWARE_DORAZI, SOFTWARE_VECKEYBOARD } from '../core/appConstants';
import { loadWebUrl } from '../core/back/loadWebUrl';
import { shortcut } from '../core/back/windows';
import { DEV_SERVER_ORIGIN, isDevelopment } from '../core/config';
import { appLog, warnOf } from '../core/log';
import { getWindowRecord, type WindowOptionsRecord } from '../core/packagedConfig';
import { WindowSlot, WindowSlotMap } from '../core/store';
import { getValue } from '../core/tool/commandLine';
import { pause } from '../platform/clock';
import type { PlatformWindow } from '../platform/index';
import { GetWebFileUrl } from '../utils/getWebFileUrl';
import { BoundsStep } from '../utils/reviseBounds';
import { getStaticResourceOrigin } from '../utils/staticResourceServer/index';
import { TintaroWebSocketServer } from '../utils/tintaroWebSocketServer';
import { UdpForVexhubService } from '../utils/UdpForVexhubService';
import { createPageWindow, getBoundsInfo } from './createPageWindow';
import { joinDeviceService, waitForLeavers } from './deviceService';
import { readFatalBox } from './fatalBoxes';
import { followMainWindow } from './followMainWindow';
import { giveUp } from './quit';
import type { Shell } from './shell';
import { setUpSplashDismissal } from './splashDismissal';
import { endServiceSilence, getStartupPageUrl, showServiceSilence } from './splashWindow';
import { VEXHUB_START_WAIT_MS } from './vexhubService';

const PROBE_DELAY_ON_CONSOLE_MS = 8000;
const PROBE_DELAY_ON_DESKTOP_MS = 300;
/** The applications of the key screen. The main console shows a placeholder for each until the service answers. */
const KEY_SCREEN_APPS = [SOFTWARE_VECKEYBOARD, SOFTWARE_DORAZI];

const isMainAppOnConsole = (shell: Shell) => shell.isConsoleRuntime && CONSOLE_MAIN_APP.includes(shell.runtimeAppName);

/** Opens the application's main window and what belongs to it. Resolves once the loading of its page has ended. */
export function appInit(shell: Shell): Promise<void> {
  const { app, configJson, runtimeAppName, isConsoleRuntime, mainWindow } = shell;
  const ops = getWindowRecord(configJson, runtimeAppName) ?? {};
  appLog.info(
    `[app-init] config: ${JSON.stringify({ appName: app.appName, runtime: app.runtime, version: app.version })}`,
  );
  appLog.info(`[app-init] ops: ${JSON.stringify(ops)}`);
  appLog.info(`[app-init] argv: ${JSON.stringify(getValue(shell.argv))}`);
  if (!isConsoleRuntime) {
    shell.platform
      .getGpuStatus()
      .then((status) => appLog.info(`[app-init] GPU信息: ${JSON.stringify(status)}`), warnOf('[app-init] GPU信息:'));
    void joinDeviceService(shell);
  }
  if (runtimeAppName === SOFTWARE_VECKEYBOARD) createTintaroWss(shell);

  const { window, boundsStep } = createPageWindow(shell, ops);
  mainWindow.setData({ getBoundsInfo: () => getBoundsInfo(shell, ops) });
  mainWindow.data = window;
  shell.worker = shell.startWorker?.();
  mainWindow.boundsStep = boundsStep;
  WindowSlotMap.clear();
  WindowSlotMap.set(WindowSlot.main, window.id);

  const isKeyScreenApp = KEY_SCREEN_APPS.includes(runtimeAppName);
  const preShow = setUpSplashDismissal(shell, window, {
    waitsForService: Boolean(ops.beat),
    usesSplashPreShow: !isConsoleRuntime && !(ops.beat && isKeyScreenApp),
  });
  followMainWindow(shell, window, ops, preShow);
  shortcut(window);
  shell.memoryMonitor.start(process);

  loadWindowURL(shell, window, ops, runtimeAppName);
  const loading =
    isKeyScreenApp || isMainAppOnConsole(shell)
      ? loadAfterDelay(shell, window, ops)
      : checkServerCallback(shell, window, ops);
  return loading.catch((error) => {
    if (!shell.quitting.signal.aborted) appLog.error('[app-init] the page was not loaded:', error);
  });
}

/** Starts the relay to the companion program. */
function createTintaroWss(shell: Shell): void {
  appLog.info('[createTintaroWss] start');
  new TintaroWebSocketServer({
    port: shell.run.ports.relay,
    getOwnOrigin: () => (isDevelopment() ? DEV_SERVER_ORIGIN : getStaticResourceOrigin()),
  });
  appLog.info('[createTintaroWss] end');
}

/** What a window shows first: the boot animation, nothing while it waits behind the splash, or its page. */
function loadWindowURL(shell: Shell, window: PlatformWindow, record: WindowOptionsRecord, windowType: string): void {
  const load = async () => {
    if (isDevelopment()) {
      if (!record.beat) await loadWebUrl(window, record, shell.clock);
    } else if (record.beat && isMainAppOnConsole(shell)) {
      const query = { configAppRuntime: shell.app.runtime ?? '', app: windowType };
      await window.loadURL(getStartupPageUrl('index.html', query));
    } else if (record.beat && !shell.isConsoleRuntime) {
      appLog.info(`[loadWindowURL] PC beat 跳过预加载，等 UDP 就绪后 loadWebUrl: ${shell.runtimeAppName}`);
    } else {
      await window.loadURL(GetWebFileUrl(record).url);
    }
  };
  load().catch(warnOf(`[loadWindowURL] ${windowType}:`));
}

/** Waits for the device service. On the desktop the operator is told when that takes longer than any start of it. */
async function waitForService(shell: Shell, window: PlatformWindow): Promise<void> {
  const { clock, run, quitting, splashInfo } = shell;
  const splash = splashInfo.window;
  let isSilent = false;
  const tell = () => {
    if (isSilent && !window.getURL() && !quitting.signal.aborted) showServiceSilence(shell);
  };
  const cancelNotice = clock.after(VEXHUB_START_WAIT_MS, () => {
    appLog.warn(`[app-init] the device service has not answered for ${VEXHUB_START_WAIT_MS} ms`);
    isSilent = !shell.isConsoleRuntime;
    tell();
  });
  // When a second launch takes the splash away, the notice moves to the main window.
  splash?.events.once('closed', tell);
  try {
    if (!shell.isConsoleRuntime) await waitForLeavers(shell);
    await UdpForVexhubService({ port: run.ports.probe, clock, signal: quitting.signal });
    endServiceSilence(shell);
  } finally {
    isSilent = false;
    cancelNotice();
  }
}

async function checkServerCallback(shell: Shell, window: PlatformWindow, ops: WindowOptionsRecord): Promise<void> {
  if (!ops.beat) {
    appLog.info(`[checkServerCallback] 找不到ops.beat，不用UDP检测心跳, ${shell.runtimeAppName}${JSON.stringify(ops)}`);
    return;
  }
  await waitForService(shell, window);
  appLog.info('[checkServerCallback] PC端 UDP检查通过，加载Web页面');
  await loadWebUrl(window, ops, shell.clock);
  if (!window.getURL() && !window.isDestroyed()) {
    // Without its page the window would stay dark for ever, and nobody would know why.
    const box = readFatalBox(shell, 'pageMissing');
    return giveUp(shell, box.join(': '), box);
  }
  shell.splashInfo.markWebLoaded();
  appLog.info('[checkServerCallback] loadWebUrl 完成，放行 did-stop-loading 关闭 Splash');
}

async function loadAfterDelay(shell: Shell, window: PlatformWindow, ops: WindowOptionsRecord): Promise<void> {
  const { clock, runtimeAppName, isConsoleRuntime } = shell;
  const placeholders = isMainAppOnConsole(shell) ? showStartupWindows(shell) : [];
  await pause(clock, isConsoleRuntime ? PROBE_DELAY_ON_CONSOLE_MS : PROBE_DELAY_ON_DESKTOP_MS);
  await waitForService(shell, window);
  appLog.info(`[app-init] 加载Web页面: ${runtimeAppName}`);
  await Promise.all([loadWebUrl(window, ops, clock), ...placeholders.map((placeholder) => placeholder.destroy())]);
}

/** Fills every screen of the hardware console while it starts. Gives the windows that stand in for later ones. */
function showStartupWindows(shell: Shell): PlatformWindow[] {
  const logShown = (windowType: string) => appLog.info(`[显示窗口] winList: ${windowType} === ${shell.runtimeAppName}`);
  const placeholders = KEY_SCREEN_APPS.flatMap((windowType) => {
    const record = getWindowRecord(shell.configJson, windowType);
    if (!record) return [];
    const { window, boundsStep } = createPageWindow(shell, record);
    logShown(windowType);
    if (boundsStep !== BoundsStep.notShown) window.show().catch(warnOf(`[显示窗口] ${windowType}:`));
    loadWindowURL(shell, window, record, windowType);
    return [window];
  });
  logShown(shell.mainWindow.windowType);
  void shell.mainWindow.checkWindowDisplay(true, 'winList');
  return placeholders;
}
