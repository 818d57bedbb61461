import { execFile } from 'node:child_process';
import { readFile } from 'node:fs/promises';
import type { ProcessMetrics } from './index';

type Memory = ProcessMetrics['memory'];

/** The memory of the application's processes, by their ids. Only Linux tells more than the working set. */
export async function readProcessMemory(
  pids: number[],
  system = process.platform,
  run = runTool,
): Promise<Map<number, Memory>> {
  if (system === 'win32') return parseTasklist(await run('tasklist', ['/FO', 'CSV', '/NH']));
  if (system === 'darwin') return parsePs(await run('ps', ['-o', 'pid=,rss=', '-p', pids.join()]));
  return new Map(await Promise.all(pids.map(async (pid) => [pid, await readStatus(pid)] as const)));
}

async function readStatus(pid: number): Promise<Memory> {
  const status = await readFile(`/proc/${pid}/status`, 'utf8').catch(() => '');
  const read = (name: string) => Number(new RegExp(`^${name}:\\s+(\\d+) kB`, 'm').exec(status)?.[1] ?? 0);
  if (!status) return {};
  return {
    workingSetSize: read('VmRSS'),
    peakWorkingSetSize: read('VmHWM'),
    privateBytes: read('RssAnon') + read('VmSwap'),
  };
}

/** Reads lines such as "chrome.exe","1234","Console","1","56,789 K", with any separator of thousands. */
const parseTasklist = (output: string) =>
  new Map(
    Array.from(output.matchAll(/^"[^"]*","(\d+)",.*"([^"]+)"\r?$/gm), ([, pid, size = '']): [number, Memory] => [
      Number(pid),
      { workingSetSize: Number(size.replace(/\D/g, '')) },
    ]),
  );

const parsePs = (output: string) =>
  new Map(
    Array.from(output.matchAll(/^\s*(\d+)\s+(\d+)\s*$/gm), ([, pid, size]): [number, Memory] => [
      Number(pid),
      { workingSetSize: Number(size) },
    ]),
  );

/** Runs a tool and gives its output. It is empty where the system does not have the tool. */
const runTool = (program: string, args: string[]) =>
  new Promise<string>((resolve) => {
    execFile(program, args, { windowsHide: true }, (_, stdout) => resolve(stdout));
  });
