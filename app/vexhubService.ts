import type { ChildProcess } from 'node:child_process';
import { appLog, messageOf } from '../core/log';
import { type SystemTools, systemTools } from '../core/systemTools';
import { type Clock, pause } from '../platform/clock';
import { getSystemTempDir } from '../utils/earlyNamespacedTempEnv';
import { UdpForVexhubService } from '../utils/UdpForVexhubService';

export const VEXHUB_UDP_PROBE_MS = 800;
export const VEXHUB_START_WAIT_MS = 45_000;
export const MAC_VEXHUB_BUNDLED_PLIST = '/Library/Vexhub/vexhub/config/Vexhub.plist';

const PROBE_PAUSE_MS = 400;
const STOP_PAUSE_MS = 600;
/** How long Windows may take to stop the service. */
const STOP_LIMIT_MS = 10_000;
const WINDOWS_SERVICE = 'Vexhub';
const MAC_WORKING_DIRECTORY = '/Library/Vexhub/vexhub';
const MAC_PROCESS_PATTERN = 'vexhub_darwin';

interface LaunchDescription {
  ProgramArguments?: unknown;
  WorkingDirectory?: string;
  EnvironmentVariables?: Record<string, unknown>;
}

interface Setting {
  runtime: string | undefined;
  port: number;
  clock: Clock;
  /** Ends a wait for the service. One that has not been started by then stays off, because nobody would stop it. */
  signal?: AbortSignal;
  tools?: SystemTools;
}

export async function isVexhubInstalled(tools = systemTools): Promise<boolean> {
  if (tools.system === 'win32') return (await tools.run('sc', ['query', WINDOWS_SERVICE])).status === 0;
  return tools.system === 'darwin' && (await tools.exists(MAC_VEXHUB_BUNDLED_PLIST));
}

export type VexhubService = ReturnType<typeof createVexhubService>;

/** Starts and stops the maker's device service on Windows and macOS. A failure is a result of false. */
export function createVexhubService({ runtime, port, clock, signal, tools = systemTools }: Setting) {
  const facts = `platform=${tools.system}, runtime=${runtime}`;
  let darwinVexhubSpawnedChild: ChildProcess | undefined;
  let starting: Promise<boolean> | undefined;

  const isVexhubResponsive = () =>
    UdpForVexhubService({ timeoutMs: VEXHUB_UDP_PROBE_MS, port, clock }).then(
      () => true,
      () => false,
    );

  async function waitForVexhubResponsive(maxWaitMs = VEXHUB_START_WAIT_MS): Promise<boolean> {
    const start = clock.now();
    const times = () => `elapsedMs=${clock.now() - start}, maxWaitMs=${maxWaitMs}`;
    while (clock.now() < start + maxWaitMs && !signal?.aborted) {
      if (await isVexhubResponsive()) {
        appLog.info(`[Vexhub] UDP 探活就绪: ${times()}`);
        return true;
      }
      await pause(clock, PROBE_PAUSE_MS);
    }
    appLog.warn(`[Vexhub] UDP 探活超时: ${times()}`);
    return false;
  }

  async function isInWindowsState(state: 'RUNNING' | 'START_PENDING' | 'STOP_PENDING'): Promise<boolean> {
    const { stdout, stderr } = await tools.run('sc', ['query', WINDOWS_SERVICE]);
    return `${stdout}\n${stderr}`.toUpperCase().includes(state);
  }

  async function waitWhileInWindowsState(state: 'START_PENDING' | 'STOP_PENDING', limitMs: number): Promise<void> {
    const start = clock.now();
    while (clock.now() < start + limitMs && (await isInWindowsState(state))) await pause(clock, PROBE_PAUSE_MS);
  }

  async function windowsEnsureVexhubRunning(): Promise<boolean> {
    if (await isVexhubResponsive()) return true;
    const isRunning = await isInWindowsState('RUNNING');
    if (signal?.aborted) return false;
    if (!isRunning && (await tools.run('sc', ['start', WINDOWS_SERVICE])).status !== 0) return false;
    return waitForVexhubResponsive();
  }

  async function darwinEnsureVexhubRunning(): Promise<boolean> {
    if (await isVexhubResponsive()) {
      appLog.info('[Vexhub] macOS：启动前 UDP 已就绪，跳过拉起');
      return true;
    }
    if (!(await tools.exists(MAC_VEXHUB_BUNDLED_PLIST)))
      return fail(`未找到 Vexhub plist: ${MAC_VEXHUB_BUNDLED_PLIST}`);
    appLog.info(`[Vexhub] macOS：bundled plist spawn: ${MAC_VEXHUB_BUNDLED_PLIST}`);
    return darwinSpawnVexhubFromBundledPlist();
  }

  async function readDarwinPlistJson(path: string): Promise<LaunchDescription | null> {
    const { status, stdout, error } = await tools.run('/usr/bin/plutil', ['-convert', 'json', '-o', '-', path]);
    if (status !== 0) throw new Error(error);
    return JSON.parse(stdout);
  }

  async function darwinSpawnVexhubFromBundledPlist(): Promise<boolean> {
    if (await isVexhubResponsive()) return true;
    if (darwinVexhubSpawnedChild) return waitForVexhubResponsive();

    let description: LaunchDescription;
    try {
      description = (await readDarwinPlistJson(MAC_VEXHUB_BUNDLED_PLIST)) ?? {};
    } catch (error) {
      return fail(`解析 plist 失败 ${MAC_VEXHUB_BUNDLED_PLIST}: ${messageOf(error)}`);
    }
    appLog.info(`[Vexhub] macOS：plist 成功,JSON: ${JSON.stringify(description)}`);
    if (signal?.aborted) return false;
    if (!spawnDescribed(description)) return false;

    const answers = await waitForVexhubResponsive();
    appLog.info(`[Vexhub] macOS：spawn 后 UDP 探活结果: ${answers}`);
    return answers;
  }

  function spawnDescribed({ ProgramArguments, WorkingDirectory, EnvironmentVariables }: LaunchDescription): boolean {
    const [program, ...args] = Array.isArray(ProgramArguments) ? ProgramArguments.map(String) : [];
    if (program === undefined) return fail(`plist 缺少有效 ProgramArguments: ${MAC_VEXHUB_BUNDLED_PLIST}`);
    const cwd = WorkingDirectory || MAC_WORKING_DIRECTORY;
    const variables = Object.entries(EnvironmentVariables ?? {}).map(([name, value]) => [name, String(value)]);
    appLog.info(`[Vexhub] macOS：spawn 拉起 vexhub cmd=${program} cwd=${cwd}`);

    try {
      // The service outlives this console, whose temp folder is emptied at the next start.
      const temp = getSystemTempDir();
      const env = { ...process.env, TMP: temp, TEMP: temp, TMPDIR: temp, ...Object.fromEntries(variables) };
      const child = tools.spawn(program, args, { cwd, env, detached: true, stdio: 'ignore' });
      const forget = () => {
        if (darwinVexhubSpawnedChild === child) darwinVexhubSpawnedChild = undefined;
      };
      child.on('error', forget).on('error', (error) => fail(`vexhub 子进程 error: ${error.message}`));
      child
        .on('exit', forget)
        .on('exit', (code, name) => appLog.warn(`[Vexhub] macOS：vexhub 子进程退出 code=${code} signal=${name ?? ''}`));
      child.unref();
      darwinVexhubSpawnedChild = child;
      return true;
    } catch (error) {
      return fail(`spawn 失败: ${messageOf(error)}`);
    }
  }

  function ensureVexhubServiceRunning(): Promise<boolean> {
    starting = ensureRunning();
    return starting;
  }

  async function ensureRunning(): Promise<boolean> {
    appLog.info(`[Vexhub] ensure enter: ${facts}`);
    if (tools.system === 'win32') {
      appLog.info('[Vexhub] ensure path: windowsEnsureVexhubRunning');
      return windowsEnsureVexhubRunning();
    }
    if (tools.system === 'darwin') {
      appLog.info('[Vexhub] ensure path: darwinEnsureVexhubRunning');
      return darwinEnsureVexhubRunning();
    }
    appLog.warn(`[Vexhub] ensure skip: unsupported platform=${tools.system}`);
    return false;
  }

  async function windowsStopVexhub(): Promise<boolean> {
    // Windows refuses to stop a service that is still starting.
    await waitWhileInWindowsState('START_PENDING', VEXHUB_START_WAIT_MS);
    const { status, error } = await tools.run('sc', ['stop', WINDOWS_SERVICE]);
    if (status === null) appLog.error(`[Vexhub] Windows：sc stop Vexhub spawn error: ${error}`);
    else appLog.info(`[Vexhub][diag] Windows：sc stop Vexhub exited, code=${status}, success=${status === 0}`);
    if (status !== 0) return false;

    // The service goes on answering while it stops. A console that is started again at once would take it for running,
    // and then be without it.
    await waitWhileInWindowsState('STOP_PENDING', STOP_LIMIT_MS);
    return true;
  }

  async function darwinStopVexhub(): Promise<boolean> {
    try {
      if (darwinVexhubSpawnedChild?.kill('SIGTERM')) appLog.info('[Vexhub] macOS：发送 SIGTERM 给 vexhub 子进程');
    } catch (error) {
      appLog.warn(`[Vexhub] macOS：发送 SIGTERM 失败: ${messageOf(error)}`);
    }
    darwinVexhubSpawnedChild = undefined;

    await pause(clock, STOP_PAUSE_MS);
    if (await isVexhubResponsive()) {
      await tools.run('/usr/bin/pkill', ['-f', MAC_PROCESS_PATTERN]);
      await pause(clock, STOP_PAUSE_MS);
    }
    const stillAnswers = await isVexhubResponsive();
    appLog.info(`[Vexhub][diag] macOS：stop 后 UDP 探活（true=仍存活）: ${stillAnswers}`);
    return !stillAnswers;
  }

  /** Stops the service. It is only for a caller that has made sure that no other console uses it. */
  async function stopVexhubService(): Promise<boolean> {
    // What is being started can be stopped once the system has been told to start it.
    await starting?.catch(() => {});
    appLog.info(`[Vexhub][diag] stop-enter: ${facts}`);
    if (tools.system === 'win32') return windowsStopVexhub();
    if (tools.system === 'darwin') return darwinStopVexhub();
    appLog.warn(`[Vexhub][diag] stop-skip: unsupported platform=${tools.system}`);
    return false;
  }

  return { isVexhubResponsive, ensureVexhubServiceRunning, stopVexhubService };
}

function fail(reason: string): false {
  appLog.error(`[Vexhub] macOS：${reason}`);
  return false;
}
