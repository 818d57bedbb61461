// Loaded into the shell's process and its threads before their own code. Between two signals SIGWINCH, each call to a disk
// or a program takes ten seconds, as while a network drive is away.
import childProcess from 'node:child_process';
import fs from 'node:fs';
import promises from 'node:fs/promises';
import { syncBuiltinESMExports } from 'node:module';
import { isMainThread } from 'node:worker_threads';

const SLOW_CALL_MS = 10_000;
let delayMs = 0;

const sleeper = new Int32Array(new SharedArrayBuffer(4));
let isHeldUp = false;
/** Some of these calls make others, which then take no time of their own. */
const holdingUp =
  (call) =>
  (...values) => {
    if (isHeldUp || !delayMs) return call(...values);
    isHeldUp = true;
    Atomics.wait(sleeper, 0, 0, delayMs);
    try {
      return call(...values);
    } finally {
      isHeldUp = false;
    }
  };
const late =
  (call) =>
  (...values) =>
    delayMs ? void setTimeout(call, delayMs, ...values) : call(...values);
const answeringLate =
  (call) =>
  async (...values) => {
    if (delayMs) await new Promise((resolve) => setTimeout(resolve, delayMs));
    return call(...values);
  };

function replace(module, names, change) {
  for (const name of names) if (name in module) module[name] = Object.assign(change(module[name]), module[name]);
}

if (/[\\/]app[\\/]app[\\/]\w+\.mjs$/.test(process.argv[1] ?? '')) {
  const namesOf = (module) => Object.keys(module).filter((name) => name.endsWith('Sync'));
  const asynchronous = namesOf(fs).map((name) => name.slice(0, -'Sync'.length));
  replace(childProcess, namesOf(childProcess), holdingUp);
  replace(fs, namesOf(fs), holdingUp);
  replace(fs, asynchronous, late);
  replace(promises, asynchronous, answeringLate);
  syncBuiltinESMExports();

  const threads = new BroadcastChannel('slow-system');
  threads.unref();
  threads.onmessage = ({ data }) => {
    delayMs = data;
  };
  if (isMainThread) {
    process.on('SIGWINCH', () => {
      delayMs = delayMs ? 0 : SLOW_CALL_MS;
      threads.postMessage(delayMs);
    });
  }
}
