import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { getAppRoot } from '../core/packagedPath';
import { isThere } from '../core/tool/isThere';
import type { ConsoleMonitor } from '../utils/consoleMonitorController';

/** Loads the maker's console monitor where it is installed, else the one of the simulator where that runs. */
export async function loadConsoleMonitor(): Promise<ConsoleMonitor> {
  const standIns = process.env.VESKO_STAND_INS;
  const installed = join(getAppRoot(), 'node_modules', 'console-monitor', 'index.js');
  const path = (await isThere(installed)) || !standIns ? installed : join(standIns, 'consoleMonitor.mjs');
  const { default: Monitor }: { default: new () => ConsoleMonitor } = await import(pathToFileURL(path).href);
  return new Monitor();
}
