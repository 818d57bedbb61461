import { afterEach, expect, test, vi } from 'vitest';
import { fetchDeviceFile } from './fetchDeviceFile';

afterEach(() => vi.unstubAllGlobals());

test('a file that never ends is given up, and its connection with it', async () => {
  const cancel = vi.fn();
  const pull = (controller: ReadableStreamDefaultController) => controller.enqueue(new Uint8Array(1000));
  vi.stubGlobal('fetch', async () => new Response(new ReadableStream({ pull, cancel })));
  const response = await fetchDeviceFile('http://10.0.0.5/a.png', 1000, 5000);
  await expect(response.blob()).rejects.toThrow('too large');
  expect(cancel).toHaveBeenCalled();
});
