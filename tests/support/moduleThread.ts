import { readFileSync } from 'node:fs';
import { MessageChannel, Worker } from 'node:worker_threads';
import { onTestFinished } from 'vitest';
import { inProject } from '../../scripts/setup/project.mjs';
import { MODULE_SCRIPT } from '../../web/veskos/layers/assess/plugin/moduleScript';

export type ModuleCall = [name: string, ...args: unknown[]];

/** What the thread of a module tells the page. */
interface ModuleMessage {
  id?: number;
  methods?: string[];
  answer?: unknown;
  failure?: string;
  hasEnded?: true;
}

/** Brings a message in the way of the browser, and then lets the module's thread begin. */
const BEFORE = `const { parentPort } = require('node:worker_threads');
parentPort.once('message', (data) => onmessage({ data, ports: [data.port] }));`;

const NO_FAULT = 'none    ';

/** Reads the plug-in that Go has compiled, with the name of a fault written into it. */
export function readGoPlugin(fault = NO_FAULT): Uint8Array {
  const file = readFileSync(inProject('simulator/plugin/goResource.wasm'));
  file.write(fault.padEnd(NO_FAULT.length), file.indexOf(`fault: ${NO_FAULT}`) + 'fault: '.length);
  return file;
}

/** Starts an assessment module in a thread of Node.js, by the script that it has in the browser. */
export function startModuleThread(file: Uint8Array, scriptAfter = '') {
  const worker = new Worker(`${BEFORE}\n${MODULE_SCRIPT}\n${scriptAfter}`, { eval: true, stdout: true });
  onTestFinished(() => void worker.terminate());
  const { port1, port2 } = new MessageChannel();
  const messages: ModuleMessage[] = [];
  const read: string[] = [];
  worker.stdout.setEncoding('utf8').on('data', (text) => read.push(text));
  port1.on('message', (message) => messages.push(message));
  worker.postMessage({ sn: 'A', file, port: port2 }, [port2]);
  let lastId = 0;
  return {
    messages,
    readOutput: () => read.join(''),
    call(...calls: ModuleCall[]): number {
      port1.postMessage({ id: ++lastId, calls });
      return lastId;
    },
  };
}
