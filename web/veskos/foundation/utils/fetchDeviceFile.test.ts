/*
 * Replaces the global `fetch` to check, without a network, the size limit and which addresses are
 * refused.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { fetchDeviceFile } from './fetchDeviceFile';

afterEach(() => vi.unstubAllGlobals());

test('a file that never ends is given up, and its connection with it', async () => {
  const cancel = vi.fn();
  // Each piece has 1000 bytes, so the sixth exceeds the limit of 5000.
  const pull = (controller: ReadableStreamDefaultController) => controller.enqueue(new Uint8Array(1000));
  vi.stubGlobal('fetch', async () => new Response(new ReadableStream({ pull, cancel })));
  const response = await fetchDeviceFile('http://10.0.0.5/a.png', 1000, 5000);
  await expect(response.blob()).rejects.toThrow('too large');
  expect(cancel).toHaveBeenCalled();
});

// A query is no part of the path, so its ".png" does not count. In the last path, %76 is "v" and
// %2F is "/".
test.each([
  ['/fonts/100% Sans.ttf', true],
  ['/vesko/v1/files/logo.png', true],
  ['/vesko/v1/vexhub/project?a=b.png', false],
  ['/%76esko%2Fv1/vexhub/project', false],
])('%s is fetched: %s', async (path, isFile) => {
  const fetched = vi.fn(async () => new Response('file'));
  vi.stubGlobal('fetch', fetched);
  // The refusal is swallowed, as only the number of calls matters.
  await fetchDeviceFile(`http://10.0.0.5${path}`, 1000).catch(() => undefined);
  expect(fetched.mock.calls.length).toBe(Number(isFile));
});
