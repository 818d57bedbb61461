/*
 * Tests the preview streams at three levels. `record` drives a `PreviewStream` directly with
 * made-up times and reads the bytes of its tags, which shows numbering, key frames and faults. The
 * model tests compare the echo layout with the scenes drawn from it. The network tests open real
 * sockets to a simulator of their own and watch what arrives, who is refused and when work for a
 * viewer stops.
 */
import { once } from 'node:events';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { claimRun, simulate } from '../../tests/support/isolatedRun';
import { startModel } from '../../tests/support/modelBench';
import { rect } from '../../tests/support/rect';
import { isEqual } from '../../web/common/isEqual';
import { findEchoWindow } from '../../web/veskos/device/echo/echoWindow';
import { DeviceReportTag } from '../../web/veskos/foundation/enums/reportTags';
import { LayerSourceType } from '../../web/veskos/foundation/enums/source';
import { type Fault, FaultList } from '../faults';
import type { Report } from '../model/command';
import { findScene } from './findScene';
import { NalWriter } from './NalWriter';
import { PreviewStream } from './PreviewStream';

const A = 'SIM30006A';
const B = 'SIM30006B';
const WALL = 'SIM25116L';
const MACHINE_ROOM = 'SIM30006M';
const OPTION = 'StreamOption{"sequence":true}';
const WINDOW = { x: 0, y: 0, width: 128, height: 72 };
const SCENE = { width: 128, height: 80, tiles: [{ number: 1, window: WINDOW, hasSignal: true }] };

/** Records three seconds of a stream. Its milestones are the number, kind and time of all tags but predicted frames. */
function record(fault?: Fault) {
  const faults = new FaultList();
  if (fault) faults.add(fault);
  // A fault of a stream must still be there after an ordinary request has asked for one, or the
  // stream below would not meet it.
  expect(faults.take('GET node/summary', A), 'a request meets no fault of a stream').toBeUndefined();
  const stream = new PreviewStream((kinds) => faults.takeForStream(kinds, '/echo/0', A));
  // The 75 turns of 40 ms run from 0 to 2960 ms, so key frames fall due at 1000 and 2000.
  const [option, header, ...tags] = Array.from({ length: 75 }, (_, turn) => stream.next(SCENE, turn * 40)).flat();
  // Each tag follows a number of four bytes. That puts its time at byte 8, the frame type at 15
  // and the packet type at 16, where 0 means codec data.
  const milestones = tags
    .filter((tag) => tag[15] === 0x17)
    .map((tag) => `${tag.readUInt32BE()} ${tag[16] ? 'key' : 'codec'} ${tag.readUIntBE(8, 3)}`);
  return { option: String(option), header, numbers: tags.map((tag) => tag.readUInt32BE()), milestones };
}

test('the option and the header come first, then tags whose numbers rise by one', () => {
  const { option, header, numbers } = record();
  expect(option).toBe(OPTION);
  // The twenty hex digits are the size, time and stream id of the codec tag, and 1700 begins its
  // data.
  expect(header?.toString('hex')).toMatch(/^464c560101000000090000000009.{20}1700/);
  // The codec tag in the header message has no number, so the first key frame is 1.
  expect(numbers).toEqual(Array.from({ length: 75 }, (_, index) => index + 1));
});

// The first case names another device and so shows the undisturbed stream. Without `times` a gap
// comes at both later key frames, which get 27 and 53. The stall sends nothing from 1000 until
// 2200 ms, yet its numbers go on at 26. A resize spends 26 on the codec tag, which moves the key
// frame to 27.
test.each<[Fault, string[]]>([
  [{ kind: 'streamGap', sn: B }, ['1 key 0', '26 key 1000', '51 key 2000']],
  [{ kind: 'streamGap', times: 1 }, ['1 key 0', '27 key 1000', '52 key 2000']],
  [{ kind: 'streamGap', sn: A }, ['1 key 0', '27 key 1000', '53 key 2000']],
  [{ kind: 'streamStall', durationMs: 1200, times: 1 }, ['1 key 0', '26 key 2200']],
  [{ kind: 'streamResize', times: 1 }, ['1 key 0', '26 codec 1000', '27 key 1000', '52 key 2000']],
])('with the fault %j the stream has %j', (fault, milestones) => {
  expect(record(fault).milestones).toEqual(milestones);
});

test('an unreadable option text still has its keyword', () => {
  // If the keyword were missing, the default `{}` would parse and the test would fail.
  const [, json = '{}'] = record({ kind: 'streamGarbage' }).option.split('StreamOption');
  expect(() => JSON.parse(json)).toThrow();
});

test('nothing in a unit looks like a start code', () => {
  const unit = new NalWriter(1);
  unit.alignedBytes(Buffer.from('000000000001000004000003', 'hex'));
  // The first five zeros are broken up after each pair. 000004 stays as it is, 000003 gets an
  // extra 03, and 80 is the closing bit with its padding.
  expect(unit.finish().toString('hex')).toBe('6100000300000300010000040000030380');
});

test('the layout follows the inputs, and a device without any has no stream', () => {
  const { send, cause, service } = startModel();
  const read = (sn: string) => send('GET node/echo-status', { sn, query: { nodeId: 0 } }).data;
  const desk = Object.values(service.state.devices).find(({ subcardList }) => subcardList.length === 0);
  expect(read(desk?.baseInfo.sn ?? '')).toEqual({ status: 0, list: [] });

  const layoutReports = (reports: Report[]) => reports.filter(({ tag }) => tag === DeviceReportTag.videoEchoLayoutTag);
  const sources = [1, 2].map((interfaceId, at) => ({ interfaceId, position: rect(1920 * at, 0, 1920, 1080) }));
  const merged = send('PUT interface/mosaic-source', { sn: B, body: { mosaicId: 1, name: 'Panorama', sources } });
  expect(read(B).list[0]?.echoLayout).toHaveLength(13);
  expect(layoutReports(merged.reports)).toMatchObject([{ header: { sn: B }, body: read(B).list }]);

  // A shared input is only in the stream of its own device.
  send('PUT interface/link-share', { sn: A, body: [{ interfaceId: 1, sn: B }] });
  // The 13 entries of B are as many as before the share.
  expect([A, B].map((sn) => read(sn).list[0]?.echoLayout.length)).toEqual([12, 13]);

  expect(layoutReports(cause(A, 'streamAddress', { path: '/echo/1' }))).toMatchObject([{ body: [{ url: '/echo/1' }] }]);
  const { ip } = service.state.devices[WALL]?.baseInfo ?? {};
  expect(read(WALL).list[0]?.url).toBe(`ws://${ip}:8088/echo/0`);
});

test('each camera is where the pages look for it, and only one that works has a picture', () => {
  const { send, service } = startModel();
  const { list } = send('GET node/echo-status', { sn: MACHINE_ROOM, query: { nodeId: 0 } }).data;
  expect(list.map(({ index, id }) => [index, id])).toEqual([
    [0, 0],
    [1, 1],
  ]);
  // `findScene` compares the end of the address, so a whole one serves as well as a path.
  const scene = findScene(service.state, list[1]?.url ?? '', MACHINE_ROOM);
  const layers = service.state.devices[MACHINE_ROOM]?.layerList ?? [];
  const shown = layers.filter(({ source }) => source.general.sourceType === LayerSourceType.IPC);
  expect(shown).toHaveLength(3);
  const found = shown.map((layer) => {
    const { sourceType, sourceId } = layer.source.general;
    // The window comes from the code of the pages and the tile from the simulator, so a match
    // shows that both place the cameras alike. Without a match the tile is undefined and the
    // comparison below fails.
    const { streamId, window } = findEchoWindow(sourceType, sourceId, list, layer) ?? {};
    return [streamId, scene?.tiles.find((tile) => isEqual(tile.window, window))];
  });
  expect(found).toMatchObject([
    [1, { number: 1006, hasSignal: true }],
    [1, { number: 1007, hasSignal: false }],
    [1, { number: 1008, hasSignal: false }],
  ]);
});

describe.runIf(process.platform === 'linux')('over the network', () => {
  async function start() {
    const { service, httpsUrl } = await simulate(await claimRun());
    return { service, httpsUrl, deviceUrl: `ws://${service.state.devices[A]?.baseInfo.ip}:8088` };
  }

  async function open(url: string, origin?: string) {
    const socket = new WebSocket(url, { origin, rejectUnauthorized: false });
    const messages: unknown[] = [];
    // Text messages are noted only as such, so an option sent as text would not pass for the
    // expected one.
    socket.on('message', (data, isBinary) => messages.push(isBinary ? String(data).slice(0, OPTION.length) : 'text'));
    // `once` rejects when the socket emits an error, which is how the tests see a refusal.
    await once(socket, 'open');
    return { socket, messages };
  }

  test('device and camera send the same form, and a device that goes offline ends its stream', async () => {
    const { service, httpsUrl, deviceUrl } = await start();
    const echo = await open(`${deviceUrl}/echo/0`);
    const camera = await open(`${httpsUrl}/vesko/v1/vexhub/ptz/video`);
    for (const { messages } of [echo, camera]) {
      await expect.poll(() => messages.slice(0, 3)).toEqual([OPTION, expect.stringMatching(/^FLV/), expect.anything()]);
    }
    service.cause(A, 'condition', { online: 0 });
    await once(echo.socket, 'close');
    // The closed stream is not enough: a new viewer must be turned away too while the device is
    // offline.
    await expect(open(`${deviceUrl}/echo/0`)).rejects.toThrow();
  });

  test('a foreign page, an unknown path and a fault are refused', async () => {
    const { service, deviceUrl } = await start();
    await expect(open(`${deviceUrl}/echo/0`, 'https://example.com')).rejects.toThrow();
    await expect(open(`${deviceUrl}/echo/1`)).rejects.toThrow();
    // The fault holds for one attempt, so the first is refused and the next one gets through.
    service.faults.add({ kind: 'streamRefusal', endpoint: '/echo/0', times: 1 });
    await expect(open(`${deviceUrl}/echo/0`)).rejects.toThrow();
    await open(`${deviceUrl}/echo/0`);
  });

  test('nothing is made for a viewer that does not read or has left', async () => {
    const { deviceUrl } = await start();
    // The timers are replaced after the simulator has started and before the viewer comes. Those
    // counted at the end are thus made from here on. `setTimeout` stays real, as the sockets do.
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance'] });
    onTestFinished(() => void vi.useRealTimers());
    const next = vi.spyOn(PreviewStream.prototype, 'next');
    const { socket } = await open(`${deviceUrl}/echo/0`);
    socket.pause();
    // This is long enough to fill the buffers of the system.
    vi.advanceTimersByTime(120_000);
    // Calls made while the buffers filled do not count; only the second that follows must be
    // without any.
    next.mockClear();
    vi.advanceTimersByTime(1000);
    expect(next).not.toHaveBeenCalled();

    socket.resume();
    // `waitFor` moves the fake clock on at each check, so the stream's interval fires again once
    // the socket has drained.
    await vi.waitFor(() => expect(next).toHaveBeenCalled(), { timeout: 5000 });
    // This drops the connection without a closing handshake, and the timer of the stream must go
    // all the same.
    socket.terminate();
    await vi.waitFor(() => expect(vi.getTimerCount()).toBe(0), { timeout: 5000 });
  });
});
