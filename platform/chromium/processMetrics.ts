import type { Protocol } from 'puppeteer-core';
import type { ProcessMetrics } from '../index';
import { readProcessMemory } from '../processMemory';
import type { BrowserSession } from './BrowserSession';

const TYPES: Record<string, ProcessMetrics['type']> = { GPU: 'GPU', renderer: 'Tab' };

/** Reads the figures of the shell's process and of the processes of its browser, if it has one. */
export async function readProcessMetrics(browser?: BrowserSession): Promise<ProcessMetrics[]> {
  const { processInfo = [] } = (await browser?.send('SystemInfo.getProcessInfo')) ?? {};
  const { user, system } = process.cpuUsage();
  const own = { type: 'Browser' as const, pid: process.pid, cpu: { cumulativeCPUUsage: (user + system) / 1e6 } };
  const others = processInfo.map(({ type, id, cpuTime }) => {
    const known = TYPES[type];
    const kind = known ? { type: known } : { type: 'Utility' as const, serviceName: type };
    return { ...kind, pid: id, cpu: { cumulativeCPUUsage: cpuTime } };
  });
  const all = [own, ...others];
  const memory = await readProcessMemory(all.map(({ pid }) => pid));
  return all.map((entry) => ({ ...entry, memory: memory.get(entry.pid) ?? {} }));
}

/**
 * Finds the process that runs a page. The browser names it nowhere, but tells each page the processor time of its
 * process, which matches one process in the list.
 */
export async function findPageProcess(browser: BrowserSession, page: BrowserSession): Promise<number | undefined> {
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
