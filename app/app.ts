// The entry of the shell process. Built, it lies in <resources>/app/app.
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { Worker } from 'node:worker_threads';
import { isDevelopment } from '../core/config';
import { appLog, messageOf } from '../core/log';
import { readRunProfile } from '../core/runProfile';
import { createChromiumPlatform } from '../platform/chromium/createChromiumPlatform';
import { systemClock } from '../platform/clock';
import { getOpeningAddress } from '../utils/staticResourceServer/pageKey';
import { startShell } from './startShell';

const builtRoot = dirname(dirname(fileURLToPath(import.meta.url)));
const resourcesPath = dirname(builtRoot);
const projectRoot = join(resourcesPath, '..', '..');

const hasNoDisplay = process.platform === 'linux' && !process.env.DISPLAY && !process.env.WAYLAND_DISPLAY;
const headless = process.env.VESKO_HEADLESS === '1' || hasNoDisplay;

function startThread(name: string): Worker {
  const script = join(dirname(fileURLToPath(import.meta.url)), `${name}.mjs`);
  appLog.info(`worker-url: ${script}`);
  const worker = new Worker(script);
  worker.on('error', (error) => appLog.error(`[${name}]`, error));
  return worker;
}

// A fault in one handler must not take the console away in the middle of a show.
process.on('uncaughtException', (error) => appLog.error('[app] uncaught:', error));
// The terminal may be closed long before the console is. Writing to it then fails, which does no harm.
for (const stream of [process.stdout, process.stderr]) stream.on('error', () => {});

try {
  const run = readRunProfile();
  const platform = createChromiumPlatform({
    installation: { isPackaged: !isDevelopment(), resourcesPath, appRoot: isDevelopment() ? projectRoot : builtRoot },
    headless,
    home: run.folder,
    // Without a display nobody could close an error box. Its text is on the terminal as well.
    dialogs: headless ? { showErrorBox: async () => {} } : undefined,
  });
  const pageOrigin = await startShell({
    platform,
    clock: systemClock,
    run,
    argv: process.argv,
    startWorker: () => startThread('worker'),
    startPageServer: () => startThread('pageServerThread'),
  });
  const address = pageOrigin && !isDevelopment() ? getOpeningAddress(pageOrigin) : pageOrigin;
  if (address && headless)
    console.log(`No window can be shown here. Open ${address} in a browser. Press Ctrl+C to quit.`);
  else if (address) console.log('The console is running. To quit, close its window or press Ctrl+C.');
} catch (error) {
  console.error(`The console cannot start: ${messageOf(error)}`);
  process.exit(1);
}
