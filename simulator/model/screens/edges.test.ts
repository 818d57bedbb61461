/*
 * Tests how the outputs of a screen are placed, blended and rotated, by sending commands to a
 * model and reading its devices afterwards. WALL is a screen shared by M and N, so a change sent
 * for one device can be checked on the other. CORNER lies on N and has an irregular layout, which
 * serves for the refusals. Each test starts a model of its own through startRooms.
 */
import { expect, test } from 'vitest';
import { startModel } from '../../../tests/support/modelBench';
import { EdgeFusionMode, EdgeSide } from '../../../web/veskos/foundation/enums/screen';
import type { MosaicOutput } from '../../../web/veskos/foundation/types/screen';
import { MAX_ROTATED_LENGTH } from './rotation';

const [M, N] = ['SIM30006M', 'SIM30006N'];
const WALL = 'SIM30006M-5';
const CORNER = 'SIM30006N-1';
const { basic, advanced } = EdgeFusionMode;

function startRooms() {
  const model = startModel();
  const screenOn = (sn: string, guid = WALL) =>
    model.device(sn).screenList.find((screen) => screen.guid === guid) ?? expect.unreachable();
  // Lists the corners of M's outputs first and then those of N, the order that the expected values
  // follow.
  const corners = () => [M, N].flatMap((sn) => screenOn(sn).mosaic.outputs.map(({ pos }) => [pos.x, pos.y]));
  const blend = (guid: string, mode: EdgeFusionMode) =>
    model.send('POST vexhub/screen/edge-fusion-mode', { body: [{ guid, enable: 1, mode }] });
  /** Lays out the outputs of one device. Those of the other stay as they are. */
  function layOut(change: (output: MosaicOutput, at: number) => Partial<MosaicOutput>, sn = M, guid = WALL) {
    // The merge is shallow: a pos given by the callback replaces the whole pos, so callers spread
    // the old one to keep its other fields.
    const outputs = screenOn(sn, guid).mosaic.outputs.map((output, at) => ({ ...output, ...change(output, at) }));
    return model.send('PUT vexhub/screen/mosaic', {
      body: [{ guid, mosaicList: [{ sn, mosaic: { outputs } }] }],
    });
  }
  return { ...model, screenOn, corners, blend, layOut };
}

test('bezels spread the outputs of both devices, and close up again when they are switched off', () => {
  const { send, corners, screenOn } = startRooms();
  const compensate = (enable: 0 | 1, width: number, height: number, guid = WALL) =>
    send('POST vexhub/screen/edge', { body: { guid, reqScreenEdge: [{ edge: { enable, width, height } }] } });
  const before = corners();
  compensate(1, 20, 30);
  // A second change without switching off first shows that gaps are replaced, not added: the
  // second column lands at 1920 + 12 = 1932, where adding would give 1952.
  compensate(1, 12, 8);
  expect(corners()).toEqual([
    [0, 0],
    [0, 1088],
    [1932, 0],
    [1932, 1088],
  ]);
  // The window takes in the gap between the rows: 1080 + 8 + 1080 = 2168.
  expect(screenOn(N).mosaic.window).toEqual({ x: 1932, y: 0, width: 1920, height: 2168 });
  // Width and height are still sent, but a disabled edge counts as no gap, so the outputs return
  // to where they began.
  compensate(0, 12, 8);
  expect(corners()).toEqual(before);
  expect(compensate(1, 12, 8, CORNER).message).toBe('bezels need a regular grid of outputs');
});

test('a screen that becomes irregular leaves the basic mode and its feathers on every device', () => {
  const { send, blend, layOut, screenOn } = startRooms();
  blend(WALL, basic);
  const feather = [{ type: EdgeSide.left, enable: 1 as const, gamma: 22, width: 200 }];
  const mosaicList = [{ sn: N, mosaic: { outputs: [{ interfaceId: 105, feather }] } }];
  send('PUT vexhub/screen/mosaic/feather', { body: [{ guid: WALL, mosaicList }] });
  // Both outputs of M move to 200 together, so the columns still line up and the basic mode stays.
  layOut(({ pos }) => ({ pos: { ...pos, x: 200 } }));
  expect(screenOn(N)).toMatchObject({ edgeFusion: { mode: basic }, mosaic: { outputs: [{ feather }, {}] } });
  // Now the two outputs of M start at 0 and 1, which breaks the grid. The check is made on N,
  // whose own outputs were not touched.
  layOut(({ pos }, at) => ({ pos: { ...pos, x: at } }));
  expect(screenOn(N)).toMatchObject({ edgeFusion: { mode: advanced }, mosaic: { outputs: [{ feather: [] }, {}] } });
  expect([blend(CORNER, basic).message, blend(CORNER, advanced).message]).toEqual([
    'the basic mode needs a regular grid of outputs',
    'success',
  ]);
});

test('an output that stands on its side grows the other way, and never beyond what can be rotated', () => {
  const { send, layOut, screenOn } = startRooms();
  // A full HD picture turned by 90 degrees: 1080 wide and 1920 high. The second output therefore
  // starts at y = 1920.
  const onSide = { x: 0, y: 0, width: 1080, height: 1920 };
  const rotate = (enable: 0 | 1) =>
    layOut((_, at) => ({ rotate: { enable, angle: 90 }, pos: { ...onSide, y: at * 1920 }, crop: onSide }), N, CORNER);
  const retime = (width: number, height: number) =>
    send('PUT screen/thumb-timing', {
      sn: N,
      headers: { guid: CORNER },
      body: [{ screenId: 1, thumbTiming: { width, height, frame: 30 } }],
    });
  rotate(1);
  expect(retime(MAX_ROTATED_LENGTH + 64, 1080).message).toBe('output 101 is too large to be rotated');
  expect(retime(3840, 1080).code).toBe(0);
  // The picture became 3840 wide, which is the height of an output on its side. The first output
  // now ends at 3840, so the second is pushed down from 1920 to there.
  expect(screenOn(N, CORNER).mosaic.outputs[1]?.pos).toEqual({ x: 0, y: 3840, width: 1080, height: 3840 });
  rotate(0);
  // The size refused above is accepted once nothing is rotated. The next line tries the opposite
  // order, so the limit is tested on both the timing and the rotation command.
  expect(retime(MAX_ROTATED_LENGTH + 64, 1080).code).toBe(0);
  expect(rotate(1).message).toContain('too large to be rotated');
});

test('blending and bezels that are changed at one device differ from those of the other', () => {
  const { cause, screenOn } = startRooms();
  // The change is caused at N alone, so M must keep its width of 0 and its blending switched off,
  // although both hold the same screen.
  cause(N, 'screenEdges', { guid: WALL, edge: { width: 7 }, edgeFusion: { enable: 1 } });
  expect([M, N].map((sn) => [screenOn(sn).edge.width, screenOn(sn).edgeFusion])).toEqual([
    [0, { enable: 0, mode: basic }],
    [7, { enable: 1, mode: basic }],
  ]);
});
