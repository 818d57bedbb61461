// The thread that serves the pages and passes their requests on. It does nothing else, so nothing can hold it up.
import { parentPort } from 'node:worker_threads';
import { runPageServer } from './pageServer';

// A fault in one request must not end the others. The shell's log tells of it.
process.on('uncaughtException', (error) =>
  parentPort?.postMessage({ kind: 'log', level: 'error', values: ['[static-resource-server] uncaught:', error] }),
);
if (parentPort) runPageServer(parentPort);
