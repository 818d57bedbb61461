// The entry of the shell process. Built, it lies in <resources>/app/app.
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { Worker } from 'node:worker_threads';
import { isDevelopment } from '../core/config';
import { appLog, messageOf } from '../core/log';
import { readRunProfile } from '../core/runProfile';
import { createChromiumPlatform } from '../platform/chromium/createChromiumPlatform';
import { systemClock } from '../platform/clock';
import { createTabPlatform } from '../platform/tabs/createTabPlatform';
import { chooseHost, type HostKind } from './chooseHost';
import { describeTunnel } from './describeTunnel';
import { startShell } from './startShell';

const builtRoot = dirname(dirname(fileURLToPath(import.meta.url)));
const resourcesPath = dirname(builtRoot);
const projectRoot = join(resourcesPath, '..', '..');

const GREETINGS: Record<HostKind, (address: string) => string> = {
  display: () => 'The console is running. To quit, close its window or press Ctrl+C.',
  unseen: () => 'The console is running unseen. Press Ctrl+C to quit.',
  tabs: (address) => `Open ${address} in a browser. Press Ctrl+C to quit.\n${describeTunnel(address)}`,
};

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
  const appRoot = isDevelopment() ? projectRoot : builtRoot;
  const options = { installation: { isPackaged: !isDevelopment(), resourcesPath, appRoot }, home: run.folder };
  const host = await chooseHost();
  const headless = host === 'unseen';
  // Nobody could close an error box that is not seen. Its text is on the terminal as well.
  const dialogs = headless ? { showErrorBox: async () => true } : undefined;
  const platform =
    host === 'tabs' ? createTabPlatform(options) : createChromiumPlatform({ ...options, headless, dialogs });
  const address = await startShell({
    platform,
    clock: systemClock,
    run,
    argv: process.argv,
    startWorker: () => startThread('worker'),
    startPageServer: () => startThread('pageServerThread'),
  });
  if (address) console.log(GREETINGS[host](address));
} catch (error) {
  console.error(`The console cannot start: ${messageOf(error)}`);
  process.exit(1);
}
