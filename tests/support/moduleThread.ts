import { Worker } from 'node:worker_threads';
import type { ModuleThread } from '../../web/veskos/layers/assess/plugin/moduleFrame';
import { MODULE_SCRIPT } from '../../web/veskos/layers/assess/plugin/moduleScript';

/** Brings a message in the way of the browser, and then lets the module's thread begin. */
const BEFORE = `const { parentPort } = require('node:worker_threads');
parentPort.once('message', (data) => onmessage({ data, ports: [data.port] }));`;

/**
 * Starts an assessment module in a thread of Node.js, by the script that it has in the browser. Where a test loads the
 * plug-ins of devices, this stands in for `moduleFrame.ts`.
 */
export async function startModuleThread(
  sn: string,
  file: BufferSource,
  { scriptAfter = '', onOutput = (_text: string) => {} } = {},
): Promise<ModuleThread> {
  const worker = new Worker(`${BEFORE}\n${MODULE_SCRIPT}\n${scriptAfter}`, { eval: true, stdout: true });
  worker.stdout.setEncoding('utf8').on('data', onOutput);
  const { port1: port, port2: portOfModule } = new MessageChannel();
  worker.postMessage({ sn, file, port: portOfModule }, [portOfModule as never]);
  const end = () => {
    port.close();
    void worker.terminate();
  };
  return { port, end };
}
