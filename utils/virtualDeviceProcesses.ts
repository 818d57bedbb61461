// Follows the programs that play virtual devices on this computer, and ends them with the console.
import type { ChildProcess } from 'node:child_process';
import { appLog, messageOf } from '../core/log';
import { isRecord } from '../core/packagedConfig';
import type { SystemTools } from '../core/systemTools';
import {
  clearVirtualDevices,
  getLaunchedVirtualDevices,
  isSafeVirtualDeviceSn,
  noteServerEnd,
  type VirtualDeviceRecord,
} from '../core/virtualDeviceRegistry';
import { type Clock, pause } from '../platform/clock';
import { resolveWindowsPowerShellPath } from './windowsPowerShell';

export interface KillResult {
  sn: string;
  source: 'childPid' | 'commandLine';
  pid: number;
  status: 'killed' | 'missing' | 'failed' | 'skipped';
  error?: string;
}

const WINDOWS_SERVER_IMAGES = ['bxserver.exe', 'veskoserver.exe'];
const UNIX_SERVER_IMAGES = ['bxserver', 'veskoserver'];
/**
 * A server in a list of processes, by the name of its program and the parameters after it. Its path may hold spaces, and
 * a server that is a script runs under the name of Node.js.
 */
const UNIX_SERVER = new RegExp(`(?:^|[\\s/])(${UNIX_SERVER_IMAGES.join('|')}) (?:--args|-s) \\{`);
const PROCESS_LOOKUP_TIMEOUT_MS = 8000;
const TASKKILL_TIMEOUT_MS = 5000;
/** How long a server may take to save its show and end, once it has agreed to close. */
const CLOSE_WAIT_MS = 3000;
/** How long a server may take to end after a signal. */
const END_WAIT_MS = 1000;
const END_LOOK_MS = 10;

/** The servers that this shell has started and that still run: the serial number of each by its process id. */
const runningServers = new Map<number, string>();
/** The process ids of servers that have ended. The system may give these to any other program. */
const endedServers = new Set<number>();
let shutdownStarted = false;

export const isShutdownStarted = () => shutdownStarted;

/**
 * Makes sure that a server which this shell has started ends with the console. That holds even when the registry
 * refuses the server, or a later launch for the same device has replaced it there.
 */
export function followServerProcess(server: ChildProcess, sn: string): void {
  const { pid } = server;
  if (pid === undefined) return;
  runningServers.set(pid, sn);
  endedServers.delete(pid);
  server.once('exit', () => {
    runningServers.delete(pid);
    endedServers.add(pid);
    noteServerEnd(sn, pid);
  });
}

/**
 * Waits until the servers that this shell has started have ended by themselves, or only that of one device. A server may
 * still be saving its show when it has agreed to close.
 */
export async function waitForServersToEnd(clock: Clock, ofDevice?: string): Promise<void> {
  const isRunning = () => [...runningServers.values()].some((sn) => ofDevice === undefined || sn === ofDevice);
  for (let waitedMs = 0; waitedMs < CLOSE_WAIT_MS && isRunning(); waitedMs += END_LOOK_MS)
    await pause(clock, END_LOOK_MS);
}

interface Killer {
  tools: SystemTools;
  clock: Clock;
  /** The folder of a run beside others. Such a run ends only servers that keep their data there. */
  runFolder?: string;
  ownPids?: readonly number[];
}

/** Ends the server of every device: by its process id, else by the serial number in its command line. */
export async function killLaunchedVirtualDeviceProcesses(devices: unknown, killer: Killer): Promise<KillResult[]> {
  // A first device may still be about to start, while none is listed yet.
  shutdownStarted = true;
  const list: VirtualDeviceRecord[] = Array.isArray(devices) ? devices : getLaunchedVirtualDevices();
  if (list.length === 0 && runningServers.size === 0) {
    appLog.info('[虚拟设备关闭]进程补杀跳过: 登记列表为空');
    return [];
  }
  const handled = new Set<number>();
  /** The servers are ended side by side, since each may take its time. */
  const killAll = (source: KillResult['source'], found: { sn: string; pid: number }[]): Promise<KillResult[]> => {
    const fresh = found.filter(({ pid }) => Number.isInteger(pid) && !handled.has(pid) && handled.add(pid));
    return Promise.all(fresh.map(async ({ sn, pid }) => ({ sn, source, pid, ...(await killPidTree(pid, killer)) })));
  };
  const launched = list.map(({ sn, childPid }) => ({ sn, pid: Number(childPid || Number.NaN) }));
  const results = await killAll('childPid', launched);
  const isSearchNeeded =
    results.length < list.length || results.some(({ pid, status }) => status !== 'killed' && !endedServers.has(pid));
  results.push(
    ...(await killAll(
      'childPid',
      [...runningServers].map(([pid, sn]) => ({ sn, pid })),
    )),
  );

  const servers = isSearchNeeded ? await listServerProcesses(killer) : [];
  const named = list
    .filter(({ sn }) => isSafeVirtualDeviceSn(sn))
    .flatMap(({ sn }) => {
      // The serial number must be a whole word: "80" must not end the server on port 8080, nor that of "VD-80".
      const names = new RegExp(`(?<![\\w-])${sn}(?![\\w-])`);
      return servers.filter(({ commandLine }) => names.test(commandLine)).map(({ pid }) => ({ sn, pid }));
    });
  // An earlier shell has started these, so nobody has waited for them yet, and they too may still save a show.
  await Promise.all(
    named.map(async ({ pid }) => {
      if (!handled.has(pid) && (await hasEndedWithin(CLOSE_WAIT_MS, pid, killer))) endedServers.add(pid);
    }),
  );
  results.push(...(await killAll('commandLine', named)));
  appLog.info(`[虚拟设备关闭]进程补杀完成, ${JSON.stringify(results)}`);
  clearVirtualDevices();
  return results;
}

/** Waits for a process to end by itself. Gives false when it has not done so in this time. */
async function hasEndedWithin(limitMs: number, pid: number, { tools, clock }: Killer): Promise<boolean> {
  const isThere = () => {
    try {
      tools.kill(pid, 0);
      return true;
    } catch (error) {
      return (error as NodeJS.ErrnoException).code !== 'ESRCH';
    }
  };
  for (let waitedMs = 0; waitedMs < limitMs && isThere(); waitedMs += END_LOOK_MS) await pause(clock, END_LOOK_MS);
  return !isThere();
}

async function killPidTree(pid: number, killer: Killer): Promise<Pick<KillResult, 'status' | 'error'>> {
  const { tools, ownPids = [process.pid, process.ppid] } = killer;
  if (endedServers.has(pid)) return { status: 'missing' };
  if (!Number.isInteger(pid) || pid <= 0 || ownPids.includes(pid)) return { status: 'skipped' };
  if (tools.system === 'win32') {
    const args = ['/PID', String(pid), '/T', '/F'];
    const { status, stderr, error } = await tools.run('taskkill', args, { timeoutMs: TASKKILL_TIMEOUT_MS });
    return status === 0 ? { status: 'killed' } : judgeFailure(`${error ?? ''} ${stderr}`.trim(), status === 128);
  }

  try {
    tools.kill(pid, 'SIGTERM');
    // A server may take the signal and still not end, so it is watched for a moment.
    if (!(await hasEndedWithin(END_WAIT_MS, pid, killer))) tools.kill(pid, 'SIGKILL');
    return { status: 'killed' };
  } catch (error) {
    return judgeFailure(messageOf(error), (error as NodeJS.ErrnoException).code === 'ESRCH');
  }
}

const judgeFailure = (error: string, isGone: boolean): Pick<KillResult, 'status' | 'error'> =>
  isGone || /not found|没有找到|ESRCH/i.test(error) ? { status: 'missing' } : { status: 'failed', error };

interface ServerProcess {
  pid: number;
  name: string;
  commandLine: string;
}

async function listServerProcesses({ tools, runFolder }: Killer): Promise<ServerProcess[]> {
  const all = await (tools.system === 'win32' ? listServerProcessesWindows(tools) : listServerProcessesUnix(tools));
  if (!runFolder) return all;
  // The folder is compared as JSON, because it stands in the JSON text of the launch parameters.
  const inJson = JSON.stringify(runFolder).slice(1, -1);
  return all.filter(({ commandLine }) => commandLine.includes(runFolder) || commandLine.includes(inJson));
}

async function listServerProcessesWindows(tools: SystemTools): Promise<ServerProcess[]> {
  const names = WINDOWS_SERVER_IMAGES.map((name) => `'${name}'`).join(',');
  const script =
    "$ProgressPreference='SilentlyContinue'; Get-CimInstance Win32_Process | " +
    `Where-Object { @(${names}) -contains $_.Name } | ` +
    'Select-Object ProcessId,Name,CommandLine | ConvertTo-Json -Compress';
  const args = ['-NoProfile', '-NonInteractive', '-Command', script];
  const program = await resolveWindowsPowerShellPath(tools);
  const { status, stdout, error } = await tools.run(program, args, { timeoutMs: PROCESS_LOOKUP_TIMEOUT_MS });
  if (status !== 0 && !stdout.trim()) {
    appLog.warn(`[虚拟设备关闭]枚举server进程失败: error=${error}`);
    return [];
  }
  try {
    const rows: unknown = JSON.parse(stdout.trim() || '[]');
    return [rows]
      .flat()
      .filter(isRecord)
      .map(({ ProcessId, Name, CommandLine }) => ({
        pid: Number(ProcessId),
        name: String(Name),
        commandLine: String(CommandLine ?? ''),
      }))
      .filter(({ pid }) => Number.isInteger(pid) && pid > 0);
  } catch {
    return [];
  }
}

async function listServerProcessesUnix(tools: SystemTools): Promise<ServerProcess[]> {
  // Without "ww", macOS cuts each line before the serial number.
  const args = ['-axww', '-o', 'pid=,args='];
  const { stdout } = await tools.run('ps', args, { timeoutMs: PROCESS_LOOKUP_TIMEOUT_MS });
  return stdout.split('\n').flatMap((line) => {
    const [, pid, commandLine = ''] = /^\s*(\d+)\s+(.*)$/.exec(line) ?? [];
    const name = UNIX_SERVER.exec(commandLine)?.[1];
    return pid && name ? [{ pid: Number(pid), name, commandLine }] : [];
  });
}
