import { expect, onTestFinished, test } from 'vitest';
import { readEcho } from '../../simulator/model/nodes/echo';
import type { Rectangle } from '../../web/common/geometry/shapes';
import { claimRun, simulate } from '../support/isolatedRun';
import { launchBrowser } from '../support/launchBrowser';

const SN = 'SIM30006A';

/** What one decoded frame shows, window by window. */
interface Seen {
  isKey: boolean;
  size: number[];
  tiles: { colour: number[]; dots: string; runnerX: number }[];
}

/** Reads a stream and lets the browser decode it. This runs in the page, and uses nothing of the simulator. */
function watch(url: string, windows: Rectangle[]) {
  const watched = { frames: [] as Seen[], errors: [] as string[] };
  const keyTimes = new Set<number>();

  const decoder = new VideoDecoder({
    error: (error) => watched.errors.push(String(error)),
    output(frame) {
      const size = [frame.displayWidth, frame.displayHeight] as const;
      const canvas = new OffscreenCanvas(...size).getContext('2d', { willReadFrequently: true });
      if (!canvas) throw new Error('no canvas');
      canvas.drawImage(frame, 0, 0);
      const tiles = windows.map(({ x, y, width, height }) => {
        const { data } = canvas.getImageData(x, y, width, height);
        const colourAt = (left: number, top: number) => [...data.subarray(4 * (top * width + left)).subarray(0, 3)];
        const isWhite = (left: number, top: number) => Math.min(...colourAt(left, top)) > 220;
        const readLine = (top: number) => [57, 63, 69].map((left) => (isWhite(left, top) ? '#' : '.')).join('');
        return {
          colour: colourAt(6, 6),
          dots: [23, 29, 35, 41, 47].map(readLine).join(' '),
          runnerX: Array.from({ length: width }, (_, left) => isWhite(left, height - 4)).indexOf(true),
        };
      });
      watched.frames.push({ isKey: keyTimes.has(frame.timestamp), size: [...size], tiles });
      frame.close();
    },
  });

  function readTag(tag: ArrayBuffer): void {
    const view = new DataView(tag);
    const end = 11 + (view.getUint32(0) & 0xffffff);
    if (view.getUint8(0) !== 9 || view.getUint32(end) !== end) watched.errors.push('broken tag');
    const data = new Uint8Array(tag.slice(16, end));
    if (view.getUint8(12) === 0) {
      const profile = [...data.subarray(1, 4)].map((byte) => byte.toString(16).padStart(2, '0')).join('');
      decoder.configure({ codec: `avc1.${profile}`, description: data });
      return;
    }
    const timestamp = (view.getUint32(4) >>> 8) * 1000;
    const isKey = view.getUint8(11) === 0x17;
    if (isKey) keyTimes.add(timestamp);
    decoder.decode(new EncodedVideoChunk({ type: isKey ? 'key' : 'delta', timestamp, data }));
  }

  const socket = new WebSocket(url);
  socket.binaryType = 'arraybuffer';
  let count = 0;
  socket.onmessage = ({ data }) => ++count > 1 && readTag(data.slice(count === 2 ? 13 : 4));
  return watched;
}

test.runIf(process.platform === 'linux')('a browser decodes the preview stream of a device', async () => {
  const { service, httpUrl } = await simulate(await claimRun());
  const device = service.state.devices[SN];
  const entry = device && readEcho(device).list[0];
  if (!entry) throw new Error('The device has no preview stream.');
  const browser = await launchBrowser();
  onTestFinished(() => browser.close());
  const page = await browser.newPage();
  // The page is one of this computer: no other has the decoder and may connect.
  await page.goto(`${httpUrl}/simulator/state`);

  const url = `ws://${device.baseInfo.ip}:8088${entry.url}`;
  const windows = entry.echoLayout.map(({ window }) => window);
  const watched = await page.evaluateHandle(watch, url, windows);
  async function waitForFrames(areEnough: (frames: Seen[]) => boolean): Promise<Seen[]> {
    let seen = await watched.jsonValue();
    await expect
      .poll(async () => {
        seen = await watched.jsonValue();
        return seen.errors.length > 0 || areEnough(seen.frames);
      })
      .toBe(true);
    expect(seen.errors).toEqual([]);
    return seen.frames;
  }
  const listDarkInputs = (frame?: Seen) =>
    frame?.tiles.flatMap(({ colour }, place) => (Math.max(...colour) < 30 ? [place + 1] : []));

  const frames = await waitForFrames((all) => all.length > 30 && all.filter(({ isKey }) => isKey).length > 1);
  for (const frame of frames) {
    const [first, second] = frame.tiles;
    expect(frame.size).toEqual([entry.width, entry.height]);
    expect(listDarkInputs(frame)).toEqual([11, 12]);
    expect([first?.dots, second?.dots]).toEqual(['.#. ##. .#. .#. ###', '### ..# ### #.. ###']);
    expect(first?.colour).toEqual([46, 175, 85].map((value) => expect.closeTo(value, -1)));
    expect(new Set(frame.tiles.slice(0, 10).map(({ colour }) => String(colour))).size).toBe(10);
  }
  const runnerPlaces = frames.filter(({ isKey }) => !isKey).map(({ tiles }) => tiles[9]?.runnerX);
  expect(runnerPlaces).not.toContain(-1);
  expect(new Set(runnerPlaces).size).toBeGreaterThan(15);

  service.cause(SN, 'signal', { interfaceId: 2, signal: 'none' });
  service.faults.add({ kind: 'streamResize', times: 1 });
  const later = await waitForFrames((all) => all.at(-2)?.size[1] === entry.height + 16);
  expect(listDarkInputs(later.at(-1))).toEqual([2, 11, 12]);
});
