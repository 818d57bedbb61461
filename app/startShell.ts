/*
 * Takes an application from its arguments to its first page, or ends the process with a message.
 * The configuration becomes one Shell object, which the later steps share and partly fill in. The
 * ready sequence then takes the single-instance lock, starts the page server and the host of the
 * pages side by side, and loads the first page. A failure on the way is reported and ends the
 * process instead of reaching the caller. A quit travels through the abort signal of the shell,
 * which the sequence looks at between its longer waits.
 */
import { join } from 'node:path';
import { APP_NAMES } from '../core/appConstants';
import { crashHandler } from '../core/back/crashHandler';
import { tellUnreadErrors } from '../core/back/unreadErrors';
import { takeOverVirtualDevices } from '../core/back/virtualDevices';
import { DEV_SERVER_ORIGIN, isDevelopment } from '../core/config';
import { EncryptionAndDecryption } from '../core/encryptionAndDecryption';
import * as core from '../core/index';
import { appLog, memory, messageOf, warnOf } from '../core/log';
import { MemoryMonitor } from '../core/memoryMonitor';
import { setApplicationMenu } from '../core/menu';
import { getWindowRecord, isRecord, type PackagedConfig } from '../core/packagedConfig';
import { setInstallation } from '../core/packagedPath';
import { getServiceAddresses, readRuntime } from '../core/runProfile';
import { getStore, openStore } from '../core/store';
import { systemTools } from '../core/systemTools';
import { pause } from '../platform/clock';
import { cleanStaleTempFiles } from '../utils/cleanStaleTempFiles';
import { readDebuggingConfig } from '../utils/debuggingConfig';
import { isDeviceServiceEndpoint } from '../utils/deviceServiceEndpoint';
import { applyNamespacedTempEnv, readAppKeyFromArgv } from '../utils/earlyNamespacedTempEnv';
import { EnableRemoteDebugging } from '../utils/enableRemoteDebugging';
import {
  getStaticResourceOrigin,
  registerFactorySystem,
  registerKeyboardService,
  registerLocalHttpApiRedirect,
  registerServicePictures,
  type StaticResourceServer,
  startStaticResourceServer,
} from '../utils/staticResourceServer/index';
import { getOpeningAddress, getPageCookie } from '../utils/staticResourceServer/pageKey';
import { warmStaticResourceCache } from '../utils/staticResourceServer/warmCache';
import { WindowData } from '../utils/windowData';
import { appInit } from './appInit';
import { chooseAppName } from './chooseAppName';
import { createChildWindow } from './createPageWindow';
import { describeTunnel } from './describeTunnel';
import { readFatalBox } from './fatalBoxes';
import { type AppFolders, getBootstrapLogPath, handleGlobalVar } from './folders';
import { followConsole } from './followConsole';
import { followDisplays } from './followDisplays';
import { followPower } from './followPower';
import { loadConsoleMonitor } from './loadConsoleMonitor';
import { giveUp, registerQuitHandlers } from './quit';
import { registerSecondInstanceHandler } from './secondLaunch';
import type { Shell, ShellSetting } from './shell';
import { createSplashWindow } from './splashWindow';

/**
 * 1.5 GiB in bytes. It applies outside development and only when there is a folder for the cache.
 */
const PRODUCTION_HTTP_CACHE_SIZE = 1536 * 1024 * 1024;
/** A browser has six connections to one address. While a disk is slow, the commands of the page need theirs. */
const WARM_CONNECTIONS = 2;
/** How long after its page has loaded the cache is warmed up: the page still reads its devices then. */
const WARM_AFTER_PAGE_MS = 3000;
/**
 * Bounds the wait of warmCache for a first page that is slow or never finishes loading.
 */
const LONGEST_WAIT_FOR_PAGE_MS = 20_000;
/** How long a further launch waits for the running console before it says so. */
const LOCK_NOTICE_MS = 2000;

/** Brings one application up. Resolves to the address of its pages, or to nothing when the process is ending instead. */
export async function startShell(setting: ShellSetting): Promise<string | undefined> {
  const { platform, run, argv } = setting;
  // Has to precede the next call, which sets up the namespaced temp environment, and core.init,
  // which opens the log.
  if (run.folder) process.env.ORIGINAL_SYSTEM_TEMP = join(run.folder, 'temp');
  applyNamespacedTempEnv(APP_NAMES.find((name) => name === readAppKeyFromArgv(argv)));
  setInstallation(platform.installation);
  core.init(getBootstrapLogPath(setting));

  // Both are assigned within the try, so everything below it can rely on a valid configuration and
  // on known folders.
  let shell: Shell;
  let folders: AppFolders;
  try {
    shell = createShell(setting, readConfiguration());
    folders = handleGlobalVar(shell);
  } catch (error) {
    // No quit handlers exist yet, so this path ends the process itself: it waits for the log to
    // shut down, then exits with status 1.
    appLog.error('[app] cannot start:', error);
    console.error(`The console cannot start: ${messageOf(error)}`);
    await core.log.shutdown();
    await platform.exit(1);
    return undefined;
  }

  registerQuitHandlers(shell);
  // The call runs synchronously up to its first await. When it returns, the lock has been
  // requested and shell.ownsPrimaryInstance no longer holds its initial false.
  const started = runReadySequence(shell, folders).catch(async (error) => {
    // A quit in the middle of the start makes the remaining steps fail, as it should.
    if (!shell.quitting.signal.aborted) await giveUp(shell, `The console cannot start: ${messageOf(error)}`);
  });
  // Registered before the start is awaited, so a further launch can be dealt with while this one
  // is still starting. It gets the promise to wait for.
  registerSecondInstanceHandler(shell, started);
  await started;
  if (shell.quitting.signal.aborted) return undefined;
  // Read after the start, because connectPageServer stores this address only once the page server
  // runs.
  if (platform.tabs) return getStore().get('openingAddress');
  return isDevelopment() ? DEV_SERVER_ORIGIN : getStaticResourceOrigin();
}

/**
 * Turns each failure of the decryption into a result, so that readConfiguration can log it before
 * it throws.
 */
function initializeApp(): { success: true; config: PackagedConfig } | { success: false; error: string } {
  appLog.info('开始初始化应用配置...');
  const source = EncryptionAndDecryption.getInstance();
  try {
    const config = source.getDecryptConfig();
    // Thrown into the catch below: a configuration without an app record is treated like one that
    // could not be decrypted.
    if (!isRecord(config.app)) throw new Error('解密返回的配置数据无效');
    appLog.info('配置解密成功');
    return { success: true, config };
  } catch (error) {
    appLog.error('配置解密失败，错误:', error);
    // The reason kept by the decryption itself goes first; the message of the exception serves
    // when there is none.
    return { success: false, error: source.lastFailure ?? messageOf(error) };
  }
}

function readConfiguration(): PackagedConfig {
  const result = initializeApp();
  if (result.success) return result.config;
  appLog.error('初始化配置解析失败，解密失败，应用自动退出');
  appLog.error('配置文件', JSON.stringify(result));
  // Written as the end of a sentence, because startShell puts "The console cannot start: " in
  // front of it.
  throw new Error(`its configuration is missing or damaged (${result.error}).`);
}

/**
 * Throws when the configuration is unusable, before a window or a server exists. The callbacks
 * given to the services use the constant `shell`, which is assigned only near the end, so they
 * must not be called while the services are being built.
 */
function createShell(setting: ShellSetting, configJson: PackagedConfig): Shell {
  const { platform, clock, run, argv, tools = systemTools } = setting;
  // A runtime from readRuntime takes precedence over the configured one.
  const runtime = readRuntime() ?? configJson.app?.runtime;
  // Later entries win. The ports of this run replace configured ones, a factory system named in
  // the environment replaces the configured address, and a run with its own folder takes its
  // service addresses from its https port.
  const app = {
    ...configJson.app,
    runtime,
    virtualDevicePort: run.ports.virtualDevices,
    companionPort: run.ports.companion,
    relayPort: run.ports.relay,
    ...(process.env.VESKO_FACTORY_SYSTEM && { factorySystemURL: process.env.VESKO_FACTORY_SYSTEM }),
    ...(run.folder && getServiceAddresses(run.ports.https)),
  };
  const runtimeAppName = chooseAppName(argv, app.appName);
  if (!getWindowRecord(configJson, runtimeAppName))
    throw new Error(`its configuration has no window for "${runtimeAppName}".`);
  // A missing httpURL passes, as it falls back to the local default. A bare host name without a
  // scheme fails here instead of at the first request.
  if (!URL.canParse(getRendererHttpBaseUrl(app))) throw new Error('the httpURL of its configuration is no address.');
  core.production.setRuntimeArgv(runtimeAppName);

  const mainWindow = new WindowData(clock);
  mainWindow.setData({ appName: runtimeAppName, logEvent: (line) => appLog.info(line) });
  // Does nothing until filled in. The services look up requestDismiss on this very object at each
  // call, so later code has to change the object and not replace it.
  const splashInfo: Shell['splashInfo'] = { async requestDismiss() {}, markWebLoaded() {} };
  // Goes by the configured runtime, not by the overriding one that the services see. If "pc" is
  // configured and overridden by another value, the services report a console while the shell
  // still shows its splash screen. A missing runtime counts as a console.
  const isConsoleRuntime = configJson.app?.runtime !== 'pc';
  const memoryMonitor = new MemoryMonitor(platform, clock);
  memoryMonitor.setLogger(memory);
  const services = core.back.ipcChannel({
    platform,
    clock,
    tools,
    // True on a desktop that only plays a hardware console, too.
    isConsoleRuntime: () => runtime !== 'pc',
    getConfig: () => configJson,
    createChildWindow: (record, devOrigin) => createChildWindow(shell, record, devOrigin),
    createMonitor: loadConsoleMonitor,
    // Gives a live window or throws, so callers need no check for a missing one.
    getMainWindow() {
      const window = mainWindow.getLiveWindow();
      if (!window) throw new Error('The main window has been destroyed.');
      return window;
    },
    getWindowRecord: () => getWindowRecord(configJson, runtimeAppName),
    requestSplashDismiss: (reason) => splashInfo.requestDismiss(reason),
    getWorker: () => shell.worker,
    service: { https: getRendererHttpBaseUrl(app), http: `http://127.0.0.1:${run.ports.http}` },
  });

  // `tools` follows the spread so that the default also holds when the setting has none. Ownership
  // of the lock and the registration of the client start as false; runReadySequence and takeOver
  // set them.
  const shell: Shell = {
    ...setting,
    tools,
    memoryMonitor,
    configJson,
    app,
    runtimeAppName,
    isConsoleRuntime,
    mainWindow,
    splashInfo,
    services,
    quitting: new AbortController(),
    ownsPrimaryInstance: Promise.resolve(false),
    vexhubPcClientRegistered: false,
    exitStatus: 0,
  };
  return shell;
}

/**
 * Removes all slashes at the end, so that a path starting with a slash can be appended without
 * doubling it.
 */
const getRendererHttpBaseUrl = ({ httpURL }: Shell['app']) =>
  String(httpURL || 'https://127.0.0.1:19998').replace(/\/+$/, '');

/**
 * A quit makes throwIfAborted reject, which skips the remaining steps; startShell then drops that
 * error. Any other rejection makes it give up.
 */
async function runReadySequence(shell: Shell, folders: AppFolders): Promise<void> {
  const { platform, clock, mainWindow, quitting } = shell;
  // Printed only if the lock takes longer than two seconds. The timer is cancelled when the
  // request settles, also when it fails.
  const cancelNotice = clock.after(LOCK_NOTICE_MS, () =>
    console.log('The console is already running, but busy. Waiting until it responds or ends.'),
  );
  const lock = platform.requestSingleInstanceLock(folders.userDataPath).finally(cancelNotice);
  // Whoever awaits this promise finds the store reopened and the takeover done. The order matters,
  // as takeOver reads the store.
  shell.ownsPrimaryInstance = lock.then((isPrimary) => {
    // The console that had the lock has changed the store since this one has read it.
    openStore(folders.userDataPath);
    if (isPrimary) takeOver(shell);
    return isPrimary;
  });
  if (!(await shell.ownsPrimaryInstance)) {
    appLog.info('gotTheLock 对比一应用自动退出');
    // The store was reopened a moment ago, so this is the address saved by the console that holds
    // the lock.
    const address = getStore().get('openingAddress');
    console.log(`The console is already running. ${describeWay(address, platform.tabs !== undefined)}`);
    return platform.quit();
  }
  quitting.signal.throwIfAborted();

  // A further launch has returned above, so it does not clean while the first console runs. A
  // failure is only logged.
  await cleanStaleTempFiles({ logger: appLog }).catch(warnOf('[temp-cleanup] 启动清理异常:'));
  crashHandler(platform, clock, quitting, () => {
    const crashBox = readFatalBox(shell, 'keepsCrashing');
    // The quit shows the box, or else the next start: a browser that has crashed shows none.
    getStore().set({ crashBox });
    void giveUp(shell, crashBox.join(': '));
  });
  // Not awaited here, so that the server and the host start at the same time. Development takes
  // its pages from the development server and needs none.
  const server = isDevelopment() ? undefined : startPageServer(shell);
  const host = startPageHost(shell, folders, server);
  // connectPageServer awaits the server at once, so its failure is handled even while the host is
  // still busy with earlier steps. Without a server the first value is simply true.
  const [hasPages] = await Promise.all([!server || connectPageServer(shell, server, host), host]);
  // connectPageServer has already given up and told the user, so there is nothing left to report.
  if (!hasPages) return;
  quitting.signal.throwIfAborted();

  setApplicationMenu(platform, shell.runtimeAppName);
  learnSystemDisks(shell);
  followDisplays(shell);
  followPower(shell);
  followConsole(shell);

  if (!shell.isConsoleRuntime) {
    appLog.info('[splash] 创建启动画面（关闭时机：did-stop-loading / hideSplash / 兜底，谁先到用谁）');
    // Made before appInit, so the splash screen is there while the first page loads.
    shell.splashInfo.window = createSplashWindow(shell);
  }
  // Not awaited: the start is complete before the page has loaded. Unread errors and the warming
  // of the cache follow the page in the background.
  const firstPage = appInit(shell);
  void firstPage.then(async () => {
    if (!quitting.signal.aborted) await tellUnreadErrors(platform);
  });
  if (!isDevelopment()) warmCache(shell, firstPage).catch(warnOf('本地静态资源缓存预热失败'));
  if (shell.isConsoleRuntime) {
    appLog.info(`[console-runtime] 控台运行时直接显示主窗口, 窗口ID: ${mainWindow.windowType}`);
    // A console has no splash screen to wait for. This is awaited, so a failure to show the window
    // counts as a failed start.
    await mainWindow.checkWindowDisplay(true, 'console-runtime-2');
  }
}

/** Says how to reach the console that runs. Another user cannot read its address, which is the key to it. */
function describeWay(address: string | undefined, isInTabs: boolean): string {
  if (address) return `Open ${address}\n${describeTunnel(address)}`;
  // An undefined address means that the store gave none. Only a console in tabs has printed one;
  // otherwise the user is pointed to the window.
  const isUnknown = address === undefined && isInTabs;
  return isUnknown ? 'Its address was printed where it was started.' : 'Its window comes to the front.';
}

/** Takes over what an earlier process of this application has left running, so that it ends with this one. */
function takeOver(shell: Shell): void {
  takeOverVirtualDevices();
  shell.vexhubPcClientRegistered = getStore().get('usesDeviceService') ?? false;
}

/** Only Windows mixes its own disks with those that come and go. */
function learnSystemDisks({ services }: Shell): void {
  if (isDevelopment() || process.platform !== 'win32') return;
  // Runs beside the start. Both outcomes are only logged, so a failure here does not stop the
  // console.
  services.initializeSystemDisks().then(
    () => appLog.info('系统磁盘缓存初始化完成'),
    (error) => appLog.error('系统磁盘缓存初始化失败:', error),
  );
}

async function startPageHost(
  { platform, run, runtimeAppName, quitting }: Shell,
  folders: AppFolders,
  server: Promise<StaticResourceServer> | undefined,
): Promise<void> {
  const desktopPath = platform.getPath('desktop');
  // Settled before the host starts, because the port is one of the values handed to
  // platform.start.
  const debuggingPort = await EnableRemoteDebugging(runtimeAppName, desktopPath, run.ports.debugging);
  appLog.info(`[app-init] 远程调试: ${debuggingPort}`);
  appLog.info(`[app-init] DebuggingConfig: ${JSON.stringify(await readDebuggingConfig(desktopPath))}`);

  const { userDataPath, crashDumpsPath, diskCachePath } = folders;
  // Without a temp folder nothing would empty the cache at the next start, so there is none.
  const diskCache =
    diskCachePath && !isDevelopment() ? { path: diskCachePath, sizeBytes: PRODUCTION_HTTP_CACHE_SIZE } : undefined;
  // The steps above take time, and a quit during them must not start a host.
  quitting.signal.throwIfAborted();
  // Gets the page port as a promise, so the host need not wait for the server before it starts. If
  // the server fails, the promise gives undefined instead of rejecting, and connectPageServer does
  // the reporting.
  await platform.start({
    userDataPath,
    crashDumpsPath,
    diskCache,
    debuggingPort,
    acceptsCertificateError: isDeviceServiceEndpoint,
    pageCookie: getPageCookie(),
    pagePort: server?.then(
      ({ port }) => port,
      () => undefined,
    ),
  });
}

/**
 * Takes its cookie from getPageCookie, as the host does, so both sides work with the same one.
 */
const startPageServer = (shell: Shell) =>
  startStaticResourceServer({
    cookie: getPageCookie(),
    tabs: shell.platform.tabs,
    logger: appLog,
    port: shell.run.ports.page,
    appName: shell.runtimeAppName,
    startThread: shell.startPageServer,
    // Reports the lost thread as a child process that crashed, so listeners to process-gone learn
    // of it as they do of other processes.
    onLost(exitCode) {
      const name = 'page server';
      shell.platform.events.emit('process-gone', { kind: 'child', name, reason: 'crashed', exitCode });
    },
  });

/**
 * Connects the page server with the services, once it has started beside the host of the pages. Gives whether it has. The
 * host shows why it has not.
 */
async function connectPageServer(
  shell: Shell,
  server: Promise<StaticResourceServer>,
  host: Promise<void>,
): Promise<boolean> {
  try {
    await server;
  } catch (error) {
    appLog.error('本地静态资源服务启动失败，应用无法继续启动', error);
    console.error(messageOf(error));
    // The message needs a running host. If the host fails too, its own error ends the start and
    // this message is not reached.
    await host;
    const text =
      'The console cannot serve its pages. Please close the programs that have their ports, and start again.';
    await giveUp(shell, text, readFatalBox(shell, 'noPagePort'));
    return false;
  }
  // The origin is asked for only here, after the server has started.
  const openingAddress = shell.platform.tabs ? getOpeningAddress(getStaticResourceOrigin()) : '';
  getStore().set({ openingAddress });
  registerLocalHttpApiRedirect(getRendererHttpBaseUrl(shell.app));
  registerServicePictures(`http://127.0.0.1:${shell.run.ports.http}`);
  registerKeyboardService(`http://localhost:${shell.run.ports.keyboard}`);
  // Optional, unlike httpURL: a missing address is passed over, and one that cannot be parsed is
  // logged while the start goes on.
  const factorySystemURL = String(shell.app.factorySystemURL ?? '');
  if (URL.canParse(factorySystemURL)) registerFactorySystem(factorySystemURL);
  else if (factorySystemURL) appLog.error('[factory system] its configured address is none', factorySystemURL);
  return true;
}

/** Fills the browser's cache. The first page needs the processor and the connections, so this waits for it. */
async function warmCache({ platform, clock, quitting }: Shell, firstPage: Promise<void>): Promise<void> {
  // Whichever comes first. A page loaded after 5 seconds starts the warming at 8, one loaded after
  // 18 starts it at 20 and not at 21.
  await Promise.race([firstPage.then(() => pause(clock, WARM_AFTER_PAGE_MS)), pause(clock, LONGEST_WAIT_FOR_PAGE_MS)]);
  if (quitting.signal.aborted) return;
  const session = await platform.openPageSession(getStaticResourceOrigin());
  // The session is closed whether the warming succeeds or fails; there may be none to close.
  await warmStaticResourceCache({ logger: appLog, session, concurrency: WARM_CONNECTIONS }).finally(() =>
    session?.close(),
  );
}
