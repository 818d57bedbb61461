import { once } from 'node:events';
import { writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import type { CDPSession } from 'puppeteer-core';
import { onTestFinished, test } from 'vitest';
import { claimRun } from '../support/isolatedRun';
import { allowAttaching, attach, findConsolePage, startConsole } from '../support/runningConsole';
import { compare } from './measure';

const FILES = 10;
const FILE_BYTES = 20_000_000;

test('pictures from disk to the page', async () => {
  const run = await claimRun();
  const picture = Buffer.alloc(FILE_BYTES, 'BM');
  const paths = Array.from({ length: FILES }, (_, index) => join(run.folder, `${index}.bmp`));
  for (const path of paths) writeFileSync(path, picture);
  allowAttaching(run);
  startConsole(run);
  const page = await findConsolePage(await attach(run));
  // Otherwise the test would be told of every piece that the page receives, which takes longer than the piece.
  await (page as unknown as { _client(): CDPSession })._client().send('Network.disable');

  const server = createServer((_, response) =>
    response.writeHead(200, { 'Access-Control-Allow-Origin': '*', 'Content-Length': FILE_BYTES }).end(picture),
  );
  await once(server.listen(0, '127.0.0.1'), 'listening');
  onTestFinished(() => void server.close());
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`;

  /** Does the work while other requests go over the bridge, and gives the times of both. */
  const slowest = { ours: 0, bare: 0 };
  const time = (way: keyof typeof slowest, source: string[]) => async () => {
    const result = await page.evaluate(
      async (isOurs, source) => {
        const start = performance.now();
        let isDone = false;
        async function work() {
          if (isOurs) {
            const answer = await window.desktopBridge?.handleGalleryImport({ path: source });
            if (answer?.code !== 0) throw new Error('The pictures were refused.');
          } else for (const url of source) await (await fetch(url)).arrayBuffer();
        }
        const working = work().finally(() => {
          isDone = true;
        });
        let slowestMs = 0;
        while (!isDone) {
          const asked = performance.now();
          await window.desktopBridge?.getRuntimeApp();
          slowestMs = Math.max(slowestMs, performance.now() - asked);
        }
        await working;
        return { ms: performance.now() - start, slowestMs };
      },
      way === 'ours',
      source,
    );
    slowest[way] = Math.max(slowest[way], result.slowestMs);
    return result.ms;
  };
  const ours = time('ours', paths);
  const bare = time('bare', Array(FILES).fill(address));
  await compare('200 MB of pictures from disk to the page, against a bare loopback fetch', 5, ours, bare);
  const [ourMs, bareMs] = [slowest.ours, slowest.bare].map((ms) => ms.toFixed(0));
  console.log(`the slowest other bridge call meanwhile: ${ourMs} ms, and ${bareMs} ms beside the bare fetch`);
});
