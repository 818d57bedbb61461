/*
 * Drives a `SimulatedDesk` against a model service and checks both directions: what the desk
 * reports when it is touched, and what it shows after the service changes. Each test begins with
 * `startDesk`, which puts a snapshot on the keys, then presses, holds or moves something. The
 * reports come out of `advance(0)`, while `read` and `readLitKeys` give the visible side. Expected
 * lists are matched with `toMatchObject`, which ignores extra fields but compares array lengths,
 * so a report too many or too few fails.
 */
import { expect, test } from 'vitest';
import { DESK_SNAPSHOT } from '../../tests/support/deskSnapshot';
import { startModel } from '../../tests/support/modelBench';
import { buildUniformProtocolFrame } from '../../web/common/frames/index';
import type { Body } from '../../web/veskos/api/contract/index';
import {
  FuncCommandCode,
  LayerCommandCode,
  PresetCommandCode,
  ScreenCommandCode,
} from '../../web/veskos/foundation/enums/commands';
import { ConsoleKeyCode, ControlKind } from '../../web/veskos/foundation/enums/desk';
import { LeverDirection } from '../../web/veskos/foundation/enums/deskConfig';
import { DeviceReportTag } from '../../web/veskos/foundation/enums/reportTags';
import { KEY_AREAS, type KeyArea } from './deskView';
import { SimulatedDesk } from './SimulatedDesk';

/**
 * The literal type of this route also picks the body type that `startDesk` accepts.
 */
const SNAPSHOT = 'PUT vexhub/video-station/data-change';

/**
 * Builds the desk before it sends the snapshot, because the service's own desk ignores a snapshot
 * that is already in the state and takes only those that its watcher sees arrive. A test passes
 * its own snapshot to change what is on the keys.
 */
function startDesk(snapshot: Body<typeof SNAPSHOT> = DESK_SNAPSHOT) {
  const model = startModel();
  const desk = new SimulatedDesk(model.service);
  model.send(SNAPSHOT, { body: snapshot });
  return { ...model, desk, readBodies: () => model.advance(0).map(({ body }) => body) };
}

test('the keys are lit as the snapshot says', () => {
  const { desk } = startDesk();
  expect(KEY_AREAS.map((area) => desk.readLitKeys(area))).toEqual([
    { Main: 'on' },
    { Speaker: 'on' },
    { Camera: 'on' },
    { Opening: 'programme', Keynote: 'preview' },
    { SWAP: 'on', FREEZE: 'mixed' },
  ]);
  const { keys, captions } = desk.read();
  expect(keys.layers.flatMap(({ label }) => label ?? [])).toEqual(['Speaker']);
  expect([keys.sources[0]?.notes, keys.presets[0]?.notes]).toEqual([['no signal'], ['PVW', 'PGM']]);
  expect(captions).toEqual({ layers: 'Main · PVW', sources: 'Stage left · Inputs', functions: 'Fade 0.5 s' });
});

// The second desk is made after `startDesk` has sent its snapshot, so it must stay dark although
// the state holds one. Two equal snapshots then count as 2, since each is a new object. The one
// for the small console SIM29711A changes another desk and leaves the count at 2.
test('it is dark until a snapshot of this run comes, and counts each one that is meant for it', () => {
  const { service, send, advance } = startDesk();
  const desk = new SimulatedDesk(service);
  desk.connect();
  desk.moveTbar(10);
  expect(advance(0)[0]).toMatchObject({ tag: DeviceReportTag.deskKeyTag, header: { sn: '' }, body: { command: 596 } });
  expect(desk.read()).toMatchObject({ darkness: 'noSnapshot', snapshotCount: 0 });
  expect(desk.readLitKeys('screens')).toEqual({});

  send(SNAPSHOT, { body: DESK_SNAPSHOT });
  send(SNAPSHOT, { body: DESK_SNAPSHOT });
  send('POST video-station/client-binding', { sn: 'SIM29711A', body: { sn: 'SIM29711A', uuid: 'pc' } });
  expect(send(SNAPSHOT, { sn: 'SIM29711A', body: {}, headers: { proxy: '1', authorization: 'pc' } }).code).toBe(0);
  expect(desk.read()).toMatchObject({ darkness: undefined, snapshotCount: 2 });
  // Functions alone leave screens, layers, inputs and presets without entries, so the desk is dark
  // again, now with a count of 3 and therefore `emptySnapshot` instead of `noSnapshot`.
  send(SNAPSHOT, { body: { funcs: DESK_SNAPSHOT.funcs } });
  expect(desk.read()).toMatchObject({ darkness: 'emptySnapshot', snapshotCount: 3 });
});

// A string finds a key by its label and a number by its position, which is how keys without an
// object are reached. The state of the key decides the command: Main is lit and gets unselected,
// Side is not and gets selected, and the vacant screen key 2 creates a screen.
test.for<[KeyArea, string | number, object]>([
  ['screens', 'Side', { command: ScreenCommandCode.screenSelect, index: 3, payload: { uid: 'side' } }],
  ['screens', 'Main', { command: ScreenCommandCode.screenUnselect, payload: { uid: 'main' } }],
  ['screens', 2, { command: ScreenCommandCode.screenCreate, index: 2 }],
  ['layers', 1, { command: LayerCommandCode.layerSelect, payload: { id: 9, deviceSN: 'A' } }],
  ['layers', 5, { command: LayerCommandCode.layerCreate, index: 5 }],
  ['sources', 3, { command: LayerCommandCode.inputSwitch, payload: { id: 2, deviceSN: 'A', type: 8, parentId: 1 } }],
  ['presets', 'Break', { command: PresetCommandCode.playPreset, payload: { id: 13 } }],
  ['functions', 'FREEZE', { command: FuncCommandCode.screenFreeze, additionInfos: DESK_SNAPSHOT.additionInfos }],
])('%s key %s sends its command once', ([area, name, body]) => {
  const { desk, advance } = startDesk();
  desk.press(area, name);
  expect(advance(0)).toMatchObject([{ tag: DeviceReportTag.deskKeyTag, body }]);
});

// A key that sent nothing, or the same command as another, would make the set smaller than the
// list of keys.
test('every function key sends a command of its own', () => {
  const { desk, readBodies } = startDesk();
  const { functions } = desk.read().keys;
  for (const { position } of functions) desk.press('functions', position);
  expect(new Set(readBodies().map((body) => (body as { command: number }).command)).size).toBe(functions.length);
});

// DEL lights without a new snapshot and lasts for one key. The first Break deletes and uses it up,
// so the second Break stores, as SAVE is still lit. After the next DEL the source key sends
// nothing but uses it up too, so preset key 9 stores. Six presses thus give five commands.
test('while SAVE is lit a preset key stores, and after DEL one key deletes or does nothing', () => {
  const funcs = [{ funcId: ConsoleKeyCode.save, funcName: 'save', state: 1 }];
  const { desk, readBodies } = startDesk({ ...DESK_SNAPSHOT, funcs });
  desk.press('functions', 'DEL');
  expect(desk.readLitKeys('functions')).toEqual({ DEL: 'on', SAVE: 'on' });
  desk.press('presets', 'Break');
  desk.press('presets', 'Break');
  desk.press('functions', 'DEL');
  desk.press('sources', 'Camera');
  desk.press('presets', 9);
  expect(readBodies()).toMatchObject([
    { command: FuncCommandCode.switchDel },
    { command: PresetCommandCode.deletePreset, payload: { id: 13 } },
    { command: PresetCommandCode.savePreset, payload: { id: 13 } },
    { command: FuncCommandCode.switchDel },
    { command: PresetCommandCode.savePreset, index: 9 },
  ]);
});

test('a layer key that is held switches its layer, and DEL that was held has one key clear its area', () => {
  const { desk, readBodies } = startDesk();
  desk.hold('layers', 'Speaker');
  for (const area of ['layers', 'presets', 'screens', 'sources'] as const) {
    desk.hold('functions', 'DEL');
    desk.press(area, 1);
  }
  // The source key before this sent nothing, yet it ended the held DEL, so this press selects the
  // layer and does not clear the area.
  desk.press('layers', 1);
  desk.hold('functions', 'DEL');
  desk.press('functions', 'DEL');
  expect(desk.readLitKeys('functions')).not.toHaveProperty('DEL');
  const { switchMutiDel, switchDel } = FuncCommandCode;
  expect(readBodies().map((body) => (body as { command: number }).command)).toEqual([
    LayerCommandCode.layerEnable,
    ...[switchMutiDel, LayerCommandCode.layerDeleteMulti],
    ...[switchMutiDel, PresetCommandCode.deleteAllPreset],
    ...[switchMutiDel, ScreenCommandCode.screenDeleteMuti],
    ...[switchMutiDel, LayerCommandCode.layerSelect],
    ...[switchMutiDel, switchDel],
  ]);
});

// Opening takes keys 2 and 60,001. Keynote also asks for 2, which is taken, and Break asks for
// none, so both follow the highest place, as 60,002 and 60,003. The length of 24 shows that the
// gap is not filled with keys.
test('far positions cost one row, and what has no key of its own comes last', () => {
  const indexes = [[2, 60_001], [2], []];
  const presets = DESK_SNAPSHOT.presets.map((preset, place) => ({ ...preset, index: indexes[place] ?? [] }));
  const keys = startDesk({ presets }).desk.read().keys.presets;
  expect(keys).toHaveLength(24);
  expect(
    keys.filter(({ label }) => label).map(({ position, label, isUnplaced }) => [position, label, isUnplaced]),
  ).toEqual([
    [2, 'Opening', undefined],
    [60_001, 'Opening', undefined],
    [60_002, 'Keynote', true],
    [60_003, 'Break', true],
  ]);
});

test('bound knobs and faders report, and the motors show', () => {
  const { desk, send, readBodies } = startDesk();
  const attributes = [
    { unique: 'width', type: ControlKind.knob, index: 3 } as const,
    { unique: 'opacity', type: ControlKind.pushRod, index: 4 } as const,
  ];
  send('POST vexhub/video-station/midi/binding', { body: { attributes } });
  // Knob 1 has no binding and must report nothing. Knobs and faders count from 1, so knob 4 is
  // control index 3 and fader 1 is index 4.
  desk.turnKnob(1, 1);
  desk.turnKnob(4, -2);
  desk.pushFader(1, 75);
  expect(readBodies()).toMatchObject([
    { unique: 'width', value: -2 },
    { unique: 'opacity', value: 75 },
  ]);
  send('PUT vexhub/video-station/midi/bar-position', { body: [{ unique: 'opacity', value: 40 }] });
  expect(desk.read().faders[0]).toEqual({ boundTo: 'opacity', percent: 40 });
  expect(() => desk.turnKnob(5, 1)).toThrow('no knob 5');
});

test('a frame moves the bound control as a hand does, unless it is damaged', () => {
  const { desk, send, readBodies } = startDesk();
  const attributes = [
    { unique: 'width', type: ControlKind.knob, index: 3 } as const,
    { unique: 'opacity', type: ControlKind.pushRod, index: 4 } as const,
  ];
  send('POST vexhub/video-station/midi/binding', { body: { attributes } });
  const frames = [
    buildUniformProtocolFrame({ index: 3, adcValue: 1, direction: 0, tick: 2 }, [0, 20, 144, 0], {}),
    buildUniformProtocolFrame({ adcValue: 2457, index: 4 }, [1, 20, 144, 0], {}),
    buildUniformProtocolFrame({ adcValue: 6000, index: 4 }, [1, 20, 144, 0], {}),
  ] as Uint8Array[];
  // Each frame is followed by a copy with its second-last byte replaced, which must add no report.
  // Direction 0 with 2 ticks gives -2. A reading of 2457 gives 60 percent, so 6000 would lie
  // beyond 100, and it leaves the fader at 60.
  for (const frame of frames) {
    desk.receive(frame);
    desk.receive(frame.with(-2, 0x39));
  }
  expect(readBodies()).toMatchObject([
    { unique: 'width', type: ControlKind.knob, value: -2 },
    { unique: 'opacity', type: ControlKind.pushRod, value: 60 },
  ]);
  expect(desk.read().faders[0]?.percent).toBe(60);
});

// The direction turns only once an end is reached. After 100, height 80 is 20 percent of the way
// down, and after 0, height 10 is 10 percent of the way up. `tbarPercent` still gives the height
// itself.
test('the T-bar counts its travel from the end that it left', () => {
  const { desk, readBodies } = startDesk();
  const heights = [30, 100, 80, 0, 10];
  const shown = heights.map((height) => {
    desk.moveTbar(height);
    return desk.read().tbarPercent;
  });
  expect(shown).toEqual(heights);
  const { up, down } = LeverDirection;
  expect(readBodies()).toMatchObject(
    [
      [up, 30],
      [up, 100],
      [down, 20],
      [down, 100],
      [up, 10],
    ].map(([direction, percent]) => ({ direction, percent })),
  );
});
