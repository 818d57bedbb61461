import { join } from 'node:path';
import { appLog, warnOf } from '../core/log';
import { getStore } from '../core/store';
import { findOtherApplications, getUserDataPath } from '../core/userDataPath';
import { waitForOwnLock } from '../platform/waitForOwnLock';
import { getOtherVexhubPeerProcessStatus } from '../utils/vexhubPeerProcess';
import { mustKeepService } from './mustKeepService';
import type { Shell } from './shell';
import { createVexhubService, VEXHUB_START_WAIT_MS, type VexhubService } from './vexhubService';

/**
 * How long one application may take to leave the service and end before the others go on without waiting for it. On
 * Windows it cannot stop a service that is still starting, and waits for that first.
 */
const LEAVE_LIMIT_MS = VEXHUB_START_WAIT_MS + 15_000;

/**
 * Waits until no other application leaves the device service, and keeps that so until the signal. They leave one after
 * another, each until its process has ended, so the last one knows that it is the last.
 */
async function keepOthersFromLeaving({ platform, clock }: Shell, signal: AbortSignal): Promise<void> {
  const limit = new AbortController();
  const cancelLimit = clock.after(LEAVE_LIMIT_MS, () => limit.abort());
  const lock = join(platform.getPath('appData'), 'leaving the device service');
  await waitForOwnLock(lock, { signal: AbortSignal.any([signal, limit.signal]) }).finally(cancelLimit);
}

/** Waits while another application leaves the device service, which may still answer when it is about to end. */
export async function waitForLeavers(shell: Shell): Promise<void> {
  const over = new AbortController();
  await keepOthersFromLeaving(shell, over.signal).catch(warnOf('[Vexhub] another application does not end:'));
  over.abort();
}

/** The means to start and stop the device service. A quit may need them before a start does. */
function getService(shell: Shell): VexhubService {
  const { app, clock, run, quitting, tools } = shell;
  const setting = { runtime: app.runtime, port: run.ports.probe, clock, signal: quitting.signal, tools };
  shell.vexhubService ??= createVexhubService(setting);
  return shell.vexhubService;
}

/** Brings the device service up for this application, and notes that its quit may have to stop it. It never fails. */
export async function joinDeviceService(shell: Shell): Promise<void> {
  const { app, run, quitting } = shell;
  const facts = `runtime=${app.runtime}, registered=${shell.vexhubPcClientRegistered}`;
  appLog.info(`[Vexhub][diag] app-init enter PC branch: ${facts}`);
  const service = getService(shell);
  try {
    await waitForLeavers(shell);
    // The quit that has begun meanwhile would not stop what is started now.
    if (quitting.signal.aborted) return;
    shell.vexhubPcClientRegistered = true;
    getStore().set({ usesDeviceService: true });
    // A run beside others (see `VESKO_RUN`) has a service of its own and leaves the machine's alone.
    const result = await (run.folder ? service.isVexhubResponsive() : service.ensureVexhubServiceRunning());
    appLog.info(`[Vexhub][diag] ensureVexhubServiceRunning result=${result}`);
    appLog.info('[Vexhub][diag] app-init registered PC Vexhub client (stop by peer process check)');
  } catch (error) {
    appLog.error('ensure Vexhub service failed:', error);
  }
}

/** Stops the device service, unless another console may still use it. The signal tells when this process has ended. */
export async function leaveDeviceService(shell: Shell, ended: AbortSignal): Promise<void> {
  const { platform, app, run, tools, runtimeAppName } = shell;
  if (shell.isConsoleRuntime || !shell.vexhubPcClientRegistered) {
    appLog.info('[Vexhub][diag] before-quit skip-stop: condition=!isConsoleRuntime && registered not met');
    return;
  }
  await keepOthersFromLeaving(shell, ended);
  const appData = platform.getPath('appData');
  const status = await getOtherVexhubPeerProcessStatus({
    runtimeAppName,
    configAppName: app.appName ?? '',
    tools,
    pid: process.pid,
    userDataPath: getUserDataPath(appData, runtimeAppName),
    findOtherApplications: () => findOtherApplications(appData, runtimeAppName, platform.isInstanceRunning),
    asksProcesses: !run.folder,
  });
  appLog.info(`[Vexhub][diag] before-quit peer-process check: ${JSON.stringify(status)}`);

  if (status.failed) {
    appLog.warn(`[Vexhub][diag] before-quit peer check failed, skip stopVexhubService: ${status.failReason ?? ''}`);
  } else if (status.running) {
    const peers = status.details.map(({ image, relation, pids }) => `${image}[${relation}](pids=${pids.join(',')})`);
    appLog.info(`[Vexhub] skip stop, other PC app still running: ${peers.join('; ')}`);
  } else if (mustKeepService()) {
    appLog.warn('[Vexhub] 已设置 SKIP_VEXHUB_STOP，跳过 stopVexhubService（现场回滚/仅排查用）');
  } else if (run.folder) {
    // The machine's service belongs to other consoles, and the service of this run ends with the launcher.
    appLog.info('[Vexhub][diag] before-quit skip-stop: a run beside others');
  } else {
    appLog.info('[Vexhub][diag] before-quit trigger stopVexhubService (no peer process)');
    await getService(shell).stopVexhubService();
  }
  getStore().set({ usesDeviceService: false });
}
