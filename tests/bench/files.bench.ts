import { once } from 'node:events';
import { writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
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

  const server = createServer((_, response) =>
    response.writeHead(200, { 'Access-Control-Allow-Origin': '*', 'Content-Length': FILE_BYTES }).end(picture),
  );
  await once(server.listen(0, '127.0.0.1'), 'listening');
  onTestFinished(() => void server.close());
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`;

  let slowestCallMs = 0;
  async function ours(): Promise<number> {
    const { ms, slowest } = await page.evaluate(async (path) => {
      const start = performance.now();
      let isDone = false;
      const reading = window.desktopBridge?.handleGalleryImport({ path }).finally(() => {
        isDone = true;
      });
      let slowest = 0;
      while (!isDone) {
        const asked = performance.now();
        await window.desktopBridge?.getRuntimeApp();
        slowest = Math.max(slowest, performance.now() - asked);
      }
      const answer = await reading;
      if (answer?.code !== 0) throw new Error('The pictures were refused.');
      return { ms: performance.now() - start, slowest };
    }, paths);
    slowestCallMs = Math.max(slowestCallMs, slowest);
    return ms;
  }
  const bare = () =>
    page.evaluate(
      async (url, count) => {
        const start = performance.now();
        for (let file = 0; file < count; file++) await (await fetch(url)).arrayBuffer();
        return performance.now() - start;
      },
      address,
      FILES,
    );
  await compare('200 MB of pictures from disk to the page, against a bare loopback fetch', 5, ours, bare);
  console.log(`the slowest other bridge call meanwhile: ${slowestCallMs.toFixed(0)} ms`);
});
