import { tellUnreadErrors } from '../core/back/unreadErrors';
import { keepVirtualDevices } from '../core/back/virtualDevices';
import { appLog, messageOf, shutdown, warnOf } from '../core/log';
import { getStore } from '../core/store';
import { finishWriting } from '../core/tool/writeWhole';
import { getLaunchedVirtualDevices, toShutdownLogData } from '../core/virtualDeviceRegistry';
import { pause } from '../platform/clock';
import { stopStaticResourceServer } from '../utils/staticResourceServer/index';
import { killLaunchedVirtualDeviceProcesses, waitForServersToEnd } from '../utils/virtualDeviceProcesses';
import { closeVirtualDevices } from './closeVirtualDevices';
import { leaveDeviceService } from './deviceService';
import type { Shell } from './shell';

/** The password of the user "admin" on a virtual device in its factory state. */
const DEFAULT_VIRTUAL_DEVICE_PASSWORD = '907318';

/** How long a quit waits for files that are being written. */
const FILES_LIMIT_MS = 10_000;
/** How long the operator may take to read what went wrong. The next start waits for that, and says it again. */
const READ_LIMIT_MS = 30_000;
/** How long a quit waits for the lock of its application, which another console may have. */
const LOCK_LIMIT_MS = 100;
/** How long a quit waits for the shell's own values, which the next start can do without. */
const STORE_LIMIT_MS = 1000;

export function registerQuitHandlers(shell: Shell): void {
  const { platform, app, quitting } = shell;
  platform.events.on('quit-request', () => void runQuitSequence(shell));
  platform.events.on('window-all-closed', () => {
    appLog.info(`[Vexhub][diag] window-all-closed enter: runtime=${app.runtime}, platform=${process.platform}`);
    shell.memoryMonitor.stop();
    if (!quitting.signal.aborted) platform.quit();
    shell.worker?.terminate().catch(warnOf('[worker]'));
    shell.worker = undefined;
  });
}

/** Tells the operator why the console cannot go on, in the terminal and in an error box if there is one, and quits. */
export async function giveUp(shell: Shell, text: string, box?: readonly [title: string, text: string]): Promise<void> {
  shell.exitStatus = 1;
  appLog.error(text);
  console.error(text);
  if (box) await shell.platform.dialogs.showErrorBox(...box).catch(warnOf('[app] no error box:'));
  if (!shell.quitting.signal.aborted) shell.platform.quit();
}

/** The windows go first, so that the console is gone at once for the operator. No step can stop the exit. */
async function runQuitSequence(shell: Shell): Promise<void> {
  const { platform, app, clock, isConsoleRuntime, quitting, ownsPrimaryInstance } = shell;
  if (quitting.signal.aborted) {
    appLog.warn('[软件关闭]退出清理已在执行，忽略重复请求');
    return;
  }
  quitting.abort();
  const facts = `runtime=${app.runtime}, isConsoleRuntime=${isConsoleRuntime}, registered=${shell.vexhubPcClientRegistered}`;
  appLog.info(`[Vexhub][diag] before-quit enter: ${facts}`);

  dismissAllWindowsForQuit(shell);
  const filesEnded = finishWriting(clock, FILES_LIMIT_MS);
  await shell.services.closeChildProcess().catch(warnOf('[serialPortWorker]'));
  shell.memoryMonitor.stop();
  // Files on their way may come from the virtual devices, and through the device service, so these end later.
  await filesEnded;
  // Early in the start the lock is still to come. Where no other console runs, that is at once.
  const isPrimary = await Promise.race([ownsPrimaryInstance, pause(clock, LOCK_LIMIT_MS)]).catch(() => false);
  const read = isPrimary && Promise.race([tellUnreadErrors(platform), pause(clock, READ_LIMIT_MS)]);
  if (isPrimary) await endVirtualDevices(shell).catch(warnOf('[虚拟设备关闭]'));
  else appLog.info('[虚拟设备关闭]跳过: 当前进程未获得单实例锁，不负责退出清理');
  // Another application that starts waits for whoever leaves the service, but not for an operator who reads.
  await read;
  const ended = new AbortController();
  await leaveDeviceService(shell, ended.signal).catch((error) => console.error('stop Vexhub service failed:', error));
  await stopStaticResourceServer().catch((error) => appLog.error('停止本地静态资源服务失败', error));

  await Promise.race([getStore().finish(), pause(clock, STORE_LIMIT_MS)]);

  appLog.info('[软件关闭]app.exit');
  await shutdown();
  await platform.exit(shell.exitStatus);
  ended.abort();
}

/** Closes all windows without waiting for them: a page that hangs goes with the page host at the exit. */
function dismissAllWindowsForQuit({ platform }: Shell): void {
  const windows = [...platform.getAllWindows(), ...platform.dialogs.getWindows()];
  appLog.info(`[Vexhub][diag] before-quit dismiss windows: count=${windows.length}`);
  for (const window of windows) window.destroy().catch(warnOf('[Vexhub][diag] before-quit dismiss windows failed:'));
}

async function endVirtualDevices({ app, clock, run, tools }: Shell): Promise<void> {
  const devices = getLaunchedVirtualDevices();
  const facts = `数量: ${devices.length}，数据: ${JSON.stringify(toShutdownLogData(devices))}`;
  appLog.info(`软件关闭前,准备关闭虚拟设备列表，${facts}`);
  const virtualDeviceAdminPassword = String(app.virtualDeviceAdminPassword ?? DEFAULT_VIRTUAL_DEVICE_PASSWORD);
  await closeVirtualDevices(devices, { clock, virtualDeviceAdminPassword });
  await waitForServersToEnd(clock);
  await killLaunchedVirtualDeviceProcesses(devices, { tools, clock, runFolder: run.folder }).catch((error) =>
    appLog.error(`[虚拟设备关闭]进程补杀异常: ${messageOf(error)}`),
  );
  keepVirtualDevices();
}
