import { once } from 'node:events';
import type { CDPSession } from 'puppeteer-core';
import { WebSocket } from 'ws';
import type { Stage } from './startStage';

const BYTES_PER_MB = 2 ** 20;

export type MemorySample = Awaited<ReturnType<typeof measureMemory>>;

/** Measures what the page, its threads and the shell hold on to after a forced collection, in the document or not. */
export async function measureMemory({ page, shellInspectorUrl }: Stage) {
  const session = await page.createCDPSession();
  try {
    const pageMb = await measureHeapMb(session);
    const threadsMb = await Promise.all(page.workers().map(({ client }) => measureHeapMb(client)));
    const { nodes, jsEventListeners } = await session.send('Memory.getDOMCounters');
    return {
      'page heap, MB': pageMb,
      'thread heaps, MB': threadsMb.reduce((sum, heapMb) => sum + heapMb, 0),
      'shell heap, MB': await measureShellHeapMb(shellInspectorUrl),
      nodes,
      listeners: jsEventListeners,
      textures: await countLiving(session, 'WebGLTexture'),
      'WebGL contexts': await countLiving(session, 'WebGL2RenderingContext'),
      videos: await countLiving(session, 'HTMLVideoElement'),
    };
  } finally {
    await session.detach();
  }
}

/** Measures what a page or thread holds on to after a forced collection. */
export async function measureHeapMb(session: CDPSession): Promise<number> {
  // The debugger keeps whatever was logged, so this is discarded first.
  await session.send('Runtime.discardConsoleEntries');
  // A second collection is needed: objects of scripts are let go only once their elements are gone.
  await session.send('HeapProfiler.collectGarbage');
  await session.send('HeapProfiler.collectGarbage');
  const { usedSize, backingStorageSize } = await session.send('Runtime.getHeapUsage');
  return (usedSize + backingStorageSize) / BYTES_PER_MB;
}

async function measureShellHeapMb(inspectorUrl: string): Promise<number> {
  const socket = new WebSocket(inspectorUrl);
  await once(socket, 'open');
  async function ask(method: string) {
    socket.send(JSON.stringify({ id: 1, method }));
    return JSON.parse(String((await once(socket, 'message'))[0])).result;
  }
  try {
    await ask('HeapProfiler.collectGarbage');
    return (await ask('Runtime.getHeapUsage')).usedSize / BYTES_PER_MB;
  } finally {
    // The shell would not end while this connection is open.
    socket.close();
  }
}

async function countLiving(session: CDPSession, className: string): Promise<number> {
  const objectGroup = 'memory';
  const prototype = await session.send('Runtime.evaluate', { expression: `${className}.prototype`, objectGroup });
  const prototypeObjectId = prototype.result.objectId ?? '';
  const { objects } = await session.send('Runtime.queryObjects', { prototypeObjectId, objectGroup });
  const { result } = await session.send('Runtime.callFunctionOn', {
    objectId: objects.objectId,
    functionDeclaration: 'function () { return this.length; }',
  });
  await session.send('Runtime.releaseObjectGroup', { objectGroup });
  return result.value;
}
