import { closeSync, fstatSync, openSync, readFileSync, statSync } from 'node:fs';
import type { Page } from 'puppeteer-core';
import type { SimulatedService } from '../../simulator/SimulatedService';

const LONGEST_LINE = 500;

interface Logs {
  page: Page;
  service: SimulatedService;
  /** The shell's log. It also gets the lines of the page and of the command thread. */
  logFile: string;
  readTerminal(): string;
}

/** Follows all places where errors are written. Gives the function that lists the errors so far. */
export function followErrors({ page, service, logFile, readTerminal }: Logs): () => string[] {
  const errors: string[] = [];
  // The events of the page also come from its threads.
  page.on('pageerror', (error) => errors.push(`uncaught in the page: ${(error as Error).stack ?? error}`));
  page.on('console', (message) => {
    if (message.type() === 'error') errors.push(`browser console: ${message.text()} ${message.location().url ?? ''}`);
    // Without this, what was logged would never be collected.
    for (const value of message.args()) void value.dispose();
  });
  page.on('error', ({ message }) => errors.push(message));
  page.on('load', () => errors.push('the page was loaded anew'));

  const readNewLines = followFile(logFile);
  const pick = (where: string, lines: string[], pattern: RegExp) =>
    lines.filter((line) => pattern.test(line)).map((line) => `${where}: ${line}`);
  return () => {
    errors.push(...pick('log file', readNewLines(), /\[(ERROR|FATAL)\]/));
    return [
      ...errors,
      ...pick('terminal', readTerminal().split('\n'), /error|warning/i),
      ...[...service.complaints].map((line) => `simulator: ${line}`),
    ].map((line) => line.slice(0, LONGEST_LINE));
  };
}

/** Gives each new line of a file once, also when the log has gone on in a new file. */
function followFile(path: string): () => string[] {
  let file = openSync(path, 'r');
  let unfinished = '';
  return () => {
    let text = unfinished + readFileSync(file, 'utf8');
    const { ino } = statSync(path, { throwIfNoEntry: false }) ?? fstatSync(file);
    if (ino !== fstatSync(file).ino) {
      closeSync(file);
      file = openSync(path, 'r');
      text += readFileSync(file, 'utf8');
    }
    const lines = text.split('\n');
    unfinished = lines.pop() ?? '';
    return lines;
  };
}
