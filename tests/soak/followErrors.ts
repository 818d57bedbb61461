import { closeSync, fstatSync, openSync, readFileSync, statSync } from 'node:fs';
import type { Page } from 'puppeteer-core';
import type { SimulatedService } from '../../simulator/SimulatedService';

const LONGEST_LINE = 500;

interface Logs {
  page: Page;
  service: SimulatedService;
  /** The shell writes the lines of the page and of the command thread there too. */
  logFile: string;
  readTerminal(): string;
}

/** Gives the function that lists the errors so far, wherever they stand. */
export function followErrors({ page, service, logFile, readTerminal }: Logs): () => string[] {
  const errors: string[] = [];
  // These come from the page's threads as well.
  page.on('pageerror', (error) => errors.push(`uncaught in the page: ${(error as Error).stack ?? error}`));
  page.on('console', (message) => {
    if (message.type() === 'error') errors.push(`browser console: ${message.text()} ${message.location().url ?? ''}`);
    // A handle would keep what was logged from being collected.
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

/** Gives each whole line once, also when the log has gone on in a new file. */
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
