/*
 * Sends sparse, mistyped and unreadable data through `makeWhole` and compares the outcome with the
 * full record that the pages expect. The first tests use a small made-up shape to pin down the
 * general rules: defaults, dropped records, lists in disguise and parts of records. The later ones
 * take real shapes, many of them found by report tag through `getReportShape`, and check that a
 * left-out zero keeps its meaning. Near the end, replies of simulated devices must pass through
 * their own shapes unchanged.
 */
import * as v from 'valibot';
import { expect, test, vi } from 'vitest';
import { startModel } from '../../../../../tests/support/modelBench';
import { DeviceReportTag } from '../../../foundation/enums/reportTags';
import type { InterfaceRecord } from '../../../foundation/types/interface';
import type { LayerPresetRecord } from '../../../foundation/types/layerPreset';
import type { Endpoint } from '../endpoint';
import { ENDPOINTS, type EndpointName } from '../index';
import { RECTANGLE } from './commonShapes';
import { DEVICE } from './deviceShapes';
import { INTERFACE, LIVE_BKG } from './interfaceShapes';
import { LAYER_PRESET } from './layerShapes';
import { getReportShape } from './reportShapes';
import { SCREEN_SHARE } from './screenShapes';
import { divisible, ID, makeWhole, optional, partOf, shapeOf, UNUSABLE } from './shape';

/**
 * One field of each basic kind. The id is the one value that has no default, so a record without
 * it is unusable.
 */
const ITEM = shapeOf({
  id: ID,
  name: '',
  size: { width: 0, height: 0 },
  tags: [''],
  note: optional(0),
});
/**
 * What `{ id: 1 }` must become. The note does not appear, because an optional value that is
 * missing stays missing instead of turning into 0.
 */
const WHOLE = { id: 1, name: '', size: { width: 0, height: 0 }, tags: [] };

// Null counts as missing, and a value of the wrong kind gives way to the default: the size 5
// becomes a width and height of 0. Fields that the shape does not know are kept.
test.each([
  ['what is absent', { id: 1 }, WHOLE],
  ['null for all', { id: 1, name: null, size: null, tags: null, note: null }, WHOLE],
  ['numbers as texts', { id: '1', size: { width: '0' } }, WHOLE],
  ['other types', { id: 1, name: {}, size: 5, tags: 'none' }, WHOLE],
  ['unknown fields', { id: 1, colour: 'red' }, { ...WHOLE, colour: 'red' }],
  ['an optional value', { id: 1, note: '0' }, { ...WHOLE, note: 0 }],
])('a record is whole after %s', (_name, sent, whole) => {
  expect(makeWhole(ITEM, sent)).toEqual(whole);
});

// The text 'x' is no number, so it is as bad an id as none at all.
test('only the unusable records of a list are dropped, and each is told', () => {
  const noteDropped = vi.fn();
  const unusable = [null, { name: 'nameless' }, 7, { id: 'x' }];
  const kept = [WHOLE, ...unusable, { ...WHOLE, id: 2 }];
  expect(makeWhole(shapeOf([ITEM]), kept, noteDropped)).toEqual([WHOLE, { ...WHOLE, id: 2 }]);
  // Each call passes the dropped record as its one argument, so flattening the calls gives the
  // records in the order in which they were sent.
  expect(noteDropped.mock.calls.flat()).toEqual(unusable);
  // A lone record has no list from which it could be dropped, so the result itself says that it is
  // unusable.
  expect(makeWhole(ITEM, { name: 'alone' })).toBe(UNUSABLE);
});

// A list may come inside an object, as JSON text or as a lone record without its brackets. The
// fourth case is the reverse: a bare list where the shape wants an object around it.
test.each([
  [{ list: [{ id: 1 }] }, shapeOf([ITEM]), [WHOLE]],
  ['[{"id":1}]', shapeOf([ITEM]), [WHOLE]],
  [{ id: 1 }, shapeOf([ITEM]), [WHOLE]],
  [[{ id: 1 }], shapeOf({ list: [ITEM] }), { list: [WHOLE] }],
  [null, shapeOf({ list: [ITEM] }), { list: [] }],
])('%j is read as the list that it means', (sent, shape, list) => {
  expect(makeWhole(shape, sent)).toEqual(list);
});

// The nameless item would be dropped from a whole list. Here it stays as it came, because a
// shorter list would remove an item that still exists when it replaces the old one.
test('a list in a part of a record replaces the old one, so its items are whole or as they came', () => {
  const OWNER = shapeOf({ name: '', items: [ITEM] });
  const strange = { name: 'nameless' };
  expect(makeWhole(partOf(OWNER), { items: [{ id: '1' }, strange] })).toEqual({ items: [WHOLE, strange] });
});

// The default for the node is 1 and not 0, so a sent 0 must survive as a value and not be treated
// as missing.
test('a device that names no node is asked at node 1, and node 0 is one of its own', () => {
  expect([{ sn: 'A' }, { sn: 'A', nodeId: 0 }].map((record) => makeWhole(DEVICE, record))).toMatchObject([
    { nodeId: 1 },
    { nodeId: 0 },
  ]);
});

// `getReportShape` marks a missing body as unusable, which covers bodies that cannot be read. A
// list that was really sent empty still counts as empty.
test('a report with an unreadable body is not taken for one of an empty list', () => {
  const shape = getReportShape(DeviceReportTag.screenListTag) ?? expect.unreachable();
  expect([makeWhole(shape, 'text'), makeWhole(shape, 7), makeWhole(shape, [])]).toEqual([UNUSABLE, UNUSABLE, []]);
});

// The media server gets no name or address, since its report holds changes, but its programme is
// filled up as a whole record. Each body is read twice, in a list and alone, and must give the
// same list.
test.each([
  [DeviceReportTag.keysStateTag, { state: 3, page: '2' }, { key: 0, state: 3, page: 2 }],
  [DeviceReportTag.keysStateTag, { key: 5 }, { key: 5, state: 0 }],
  [
    DeviceReportTag.mediaServerTag,
    { serverId: '1', programs: [{ programId: 4 }] },
    { serverId: 1, programs: [{ programId: 4, programIndex: 0, programName: '', isEmpty: false }] },
  ],
])('report %i without its zeros is read as %o', (tag, sent, whole) => {
  const shape = getReportShape(tag) ?? expect.unreachable();
  expect([makeWhole(shape, [sent]), makeWhole(shape, sent)]).toEqual([[whole], [whole]]);
});

test('a reported backup setting is whole, and an empty report does not take all pairs off the page', () => {
  const shape = getReportShape(DeviceReportTag.sourceBackupTag) ?? expect.unreachable();
  const pair = { id: 1, primarySourceId: '1', primarySourceType: 2, backupSourceId: 2, backupSourceType: 2 };
  expect(makeWhole(shape, { sourceBackup: { enable: 1, backup: [pair] } })).toMatchObject({
    sourceBackup: { backup: [{ primarySourceId: 1, switchMode: 0, usingSourceId: 0, primaryFirst: 0 }] },
  });
  // The setting is required in this report. A default would be a backup list without pairs.
  expect(makeWhole(shape, {})).toBe(UNUSABLE);
});

/**
 * The place that a window sent with just its width and height must get: x and y are the zeros left
 * out.
 */
const PLACE = { x: 0, y: 0, width: 160, height: 90 };
const STREAM = { index: 0, id: 0, url: '/echo/0', width: 320, height: 90 };
const CAMERAS = { sourceType: 7, sourceId: 1 };

// Each body lacks at least one zero that carries the news, such as the lever's percent at its
// start or the `online` of a device that has left. The expected objects name just the fields that
// matter, as the comparison ignores the rest.
test.each<[string, DeviceReportTag, object, object]>([
  [
    'the first window of the first preview stream',
    DeviceReportTag.videoEchoLayoutTag,
    [
      {
        url: '/echo/0',
        width: 320,
        height: 90,
        echoLayout: [{ source: { ...CAMERAS, ipcLayout: [{ channelId: 2 }] }, window: { width: 160, height: 90 } }],
      },
    ],
    [
      {
        ...STREAM,
        echoLayout: [{ source: { ...CAMERAS, ipcLayout: [{ channelId: 2, decodeId: 0 }] }, window: PLACE }],
      },
    ],
  ],
  ['the end of the previews', DeviceReportTag.videoEchoStatusTag, {}, { status: 0 }],
  [
    'a T-bar on its way down',
    DeviceReportTag.tBarPositionTag,
    { percent: 40 },
    { index: 0, direction: 0, percent: 40 },
  ],
  ['a T-bar back at its start', DeviceReportTag.tBarPositionTag, { direction: 1 }, { direction: 1, percent: 0 }],
  ['a fader at its end', DeviceReportTag.knobMoveTag, { unique: 'opacity', type: 2 }, { type: 2, value: 0 }],
  [
    'a broken loan between cards',
    DeviceReportTag.vpuRelationTag,
    { relations: [{ slotId: 7, mode: 1, relatedSlotId: 9 }] },
    { relations: [{ slotId: 7, mode: 1, relatedSlotId: 9, valid: 0 }] },
  ],
  [
    'the card in the first slot',
    DeviceReportTag.deviceBaseInfoTag,
    { subcards: [{ modelId: 30976, online: 1 }] },
    { subcards: [{ slotId: 0, modelId: 30976 }] },
  ],
  ['an SDP file that is gone', DeviceReportTag.interfaceSdpFileTag, { interfaceId: 5 }, { sdpFileName: '' }],
  [
    'an input that no longer suits a Mac',
    DeviceReportTag.interfaceCompatibilityModeTag,
    [{ interfaceId: 3 }],
    [{ compatibilityMode: 0 }],
  ],
  [
    'an input without sound',
    DeviceReportTag.interfaceAudioEnableTag,
    [{ interfaceId: 3, audio: {} }],
    [{ audio: { audioEnable: 0 } }],
  ],
  [
    'the first channel, whose name was cleared',
    DeviceReportTag.danteChannelLabelTag,
    { interfaceId: 3, channelType: 1 },
    { channelId: 0, channelType: 1, channelLabel: '' },
  ],
  ['a device that has left', DeviceReportTag.smallDeviceListTag, [{ SN: 'A' }], [{ SN: 'A', online: false }]],
])('a report that leaves out its zeros still tells of %s', (_, tag, sent, whole) => {
  expect(makeWhole(getReportShape(tag) ?? expect.unreachable(), sent)).toMatchObject(whole);
});

// The entry keeps its place in the list, although it cannot be read as a stream.
test('a reported stream without an address is not taken for an end of the others', () => {
  const shape = getReportShape(DeviceReportTag.videoEchoLayoutTag) ?? expect.unreachable();
  expect(makeWhole(shape, [{ index: 1 }])).toEqual([{ index: 1 }]);
});

// With the scale of 100, the gamma 220 means 2.2. A sent 0 is not missing, so it is not replaced.
test('a gamma without a scale is one of hundredths, and a scale of zero stays', () => {
  const read = (imageQuality: object) =>
    (makeWhole(INTERFACE, { interfaceId: 1, imageQuality }) as InterfaceRecord).imageQuality?.gammaScale;
  expect([read({ gamma: 220 }), read({ gamma: 220, gammaScale: 0 })]).toEqual([100, 0]);
});

// The slot comes from `interfaceIdObj`, the model and type from the connector. The record's own
// values win, even a slot of 0 over the 3.
test('an interface has the card and the type of its connector, unless its record says otherwise', () => {
  const auxiliaryInfo = { connectorInfo: { type: 6, subCardModelId: 31045 } };
  const sent = { interfaceId: 1, interfaceIdObj: { slotId: 3 }, auxiliaryInfo };
  expect(makeWhole(INTERFACE, sent)).toMatchObject({ slotId: 3, modelId: 31045, type: 6 });
  expect(makeWhole(INTERFACE, { ...sent, slotId: 0, type: '5' })).toMatchObject({ slotId: 0, modelId: 31045, type: 5 });
  expect(makeWhole(partOf(INTERFACE), sent)).toMatchObject({ auxiliaryInfo: { connectorInfo: { type: 6 } } });
  // In a report of changes, a derived slot would look like an attribute that the device has
  // changed.
  expect(makeWhole(partOf(INTERFACE), sent)).not.toHaveProperty('slotId');
});

// The first source has no `primary`, so its own id 7 and type 2 are copied there. The second keeps
// the 9 that it names.
test('a live background shows its own source where it names no other', () => {
  const sourceList = [
    { id: 7, type: 2, outputId: 101 },
    { id: 8, type: 2, primary: { sourceId: 9, sourceType: 2 } },
  ];
  expect(makeWhole(LIVE_BKG, { id: 1, sourceList })).toMatchObject({
    sourceList: [{ primary: { sourceId: 7, sourceType: 2 } }, { primary: { sourceId: 9, sourceType: 2 } }],
  });
});

// The two gaps are treated differently: the border is filled in as switched off, while the effect
// must not gain an opacity that was never set.
test('a preset that keeps the lack of a border has one that is off, and goes back without an opacity of its own', () => {
  const items = { borderPreset: { enable: 1 }, effectPreset: { enable: 1 } };
  const { borderPreset, effectPreset } = makeWhole(LAYER_PRESET, { layerPresetId: 1, ...items }) as LayerPresetRecord;
  expect(borderPreset).toMatchObject({ enable: 1, border: { enable: 0 } });
  expect(effectPreset).toEqual({ enable: 1, isMonochrome: 0, isInverse: 0 });
});

// An attribute sent as null is present, so it becomes an empty list. The size is completed with a
// height of 0, but the missing name is not added.
test('a report of changes gets no attribute added, and each one in it is whole', () => {
  const sent = { id: '1', size: { width: '5' }, tags: null, other: 1 };
  expect(makeWhole(partOf(ITEM), sent)).toEqual({ id: 1, size: { width: 5, height: 0 }, tags: [], other: 1 });
  // The change of a layer that is moved to the left edge.
  const layer = partOf(shapeOf({ general: divisible({ name: '' }), window: RECTANGLE }));
  // The general part is divisible and may stay empty, whereas the window is completed with x = 0.
  // Its unreadable height is expected back as it came.
  const window = { y: 5, width: 640, height: 'tall' };
  expect(makeWhole(layer, { general: {}, window })).toEqual({ general: {}, window: { x: 0, ...window } });
});

const [SWITCHER, SENDER, SMALL_DESK] = ['SIM30006A', 'SIM25116A', 'SIM29711A'];
/**
 * Keeps the requests that can be sent with nothing but a serial number: no body, and no query or
 * one that an empty object satisfies.
 */
const PLAIN_QUESTIONS = Object.entries<Endpoint>(ENDPOINTS).filter(
  ([name, { query, body, reply }]) => name.startsWith('GET') && reply?.shape && !body && (!query || v.is(query, {})),
);

// The bench thins out each reply, and sees whether it reads the same. So the tests of the simulated devices do that for
// all other requests.
test.each(PLAIN_QUESTIONS)(
  'the simulated reply to %s is whole, and is so again after its sparsest form',
  (name, { reply }) => {
    const { send } = startModel();
    const replies = [SWITCHER, SENDER, SMALL_DESK].map((sn) => send(name as EndpointName, { sn }));
    // A device may refuse a request that does not suit it, so just the successful replies are
    // compared.
    const answers = replies.flatMap(({ code, data }) => (code === 0 ? [data] : []));
    expect(answers.map((data) => makeWhole(reply?.shape ?? expect.unreachable(), data))).toEqual(answers);
    // If all three devices refused, the comparison above would hold for two empty lists and prove
    // nothing.
    expect(answers).not.toEqual([]);
  },
);

// A layout of 3 sent under the other name must arrive as `layerLayout`. With neither name present,
// the default 0 applies.
test('the curtain layout of a screen is read under both of its names', () => {
  const read = (layout: object) => makeWhole(SCREEN_SHARE, { screenId: 1, guid: 'a', ...layout });
  expect(read({ layerLayout: 2 })).toMatchObject({ layerLayout: 2 });
  expect(read({ layout: 3 })).toMatchObject({ layerLayout: 3 });
  expect(read({})).toMatchObject({ layerLayout: 0 });
});
