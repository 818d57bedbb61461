import { readFile } from 'node:fs/promises';
import type { CDPSession, Protocol } from 'puppeteer-core';
import type { ProcessMetrics } from '../index';

const TYPES: Record<string, ProcessMetrics['type']> = { GPU: 'GPU', renderer: 'Tab' };

/** The processes of the shell and its browser, with their memory on Linux. */
export async function readProcessMetrics(browser: CDPSession): Promise<ProcessMetrics[]> {
  const { processInfo } = await browser.send('SystemInfo.getProcessInfo');
  const { user, system } = process.cpuUsage();
  const own = { type: 'Browser' as const, pid: process.pid, cpu: { cumulativeCPUUsage: (user + system) / 1e6 } };
  const others = processInfo.map(({ type, id, cpuTime }) => {
    const known = TYPES[type];
    const kind = known ? { type: known } : { type: 'Utility' as const, serviceName: type };
    return { ...kind, pid: id, cpu: { cumulativeCPUUsage: cpuTime } };
  });
  return Promise.all([own, ...others].map(async (entry) => ({ ...entry, memory: await readMemory(entry.pid) })));
}

async function readMemory(pid: number): Promise<ProcessMetrics['memory']> {
  if (process.platform !== 'linux') return {};
  const status = await readFile(`/proc/${pid}/status`, 'utf8').catch(() => '');
  const read = (name: string) => Number(new RegExp(`^${name}:\\s+(\\d+) kB`, 'm').exec(status)?.[1] ?? 0);
  if (!status) return {};
  return {
    workingSetSize: read('VmRSS'),
    peakWorkingSetSize: read('VmHWM'),
    privateBytes: read('RssAnon') + read('VmSwap'),
  };
}

/**
 * The process of a page. The browser names it nowhere, but tells each page the processor time of its process, which is
 * that of one process in the list.
 */
export async function findPageProcess(browser: CDPSession, page: CDPSession): Promise<number | undefined> {
  await page.send('Performance.enable');
  const [{ metrics }, { processInfo }] = await Promise.all([
    page.send('Performance.getMetrics'),
    browser.send('SystemInfo.getProcessInfo'),
  ]);
  page.send('Performance.disable').catch(() => {});
  const seconds = metrics.find(({ name }) => name === 'ProcessTime')?.value;
  if (seconds === undefined) return undefined;
  const distance = ({ cpuTime }: Protocol.SystemInfo.ProcessInfo) => Math.abs(cpuTime - seconds);
  const pages = processInfo.filter(({ type }) => type === 'renderer').sort((a, b) => distance(a) - distance(b));
  return pages[0]?.id;
}
