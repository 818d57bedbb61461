// The worker thread of the shell. It tests upgrade packages, so that a slow disk does not hold the windows up.
import { parentPort } from 'node:worker_threads';
import { verifyUpgradeFile, type WorkerReply, type WorkerRequest } from './verifyUpgradeFile';

const OPERATIONS = new Map([['verifyUpgradeFile', verifyUpgradeFile]]);

parentPort?.on('message', async ({ type, param, requestId }: WorkerRequest) => {
  const post = (reply: WorkerReply) => parentPort?.postMessage(reply);
  try {
    const operation = OPERATIONS.get(type);
    if (!operation) throw new Error(`The worker knows no ${type}.`);
    post({ requestId, data: await operation(param) });
  } catch (error) {
    post({ requestId, error });
  }
});
