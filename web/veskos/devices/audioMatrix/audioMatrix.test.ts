/*
 * Tests the audio matrix at two levels. The pure parts get channels, headers and typed text made
 * by hand: grouping into cards, slot numbers, channel ranges and the repair of matrix data. The
 * rest runs against a live console from `start`, whose `build` makes a new scene from the store at
 * each call. So a test can change something by a command, then compare what the page would draw
 * with what the simulated device holds. Faults added to the service affect the requests sent after
 * them, so their order matters.
 */
import { expect, test } from 'vitest';
import { describedBy } from '../../../../tests/support/describedDevice';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { untilLoaded } from '../../../../tests/support/livePage';
import { toWholeMatrix } from '../../device/audio/crosspoints';
import { deviceManager } from '../../device/core/DeviceManager';
import { openProject } from '../../device/project/projectActions';
import { AudioCardType, AudioChannelType } from '../../foundation/enums/audio';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { filterChannels, parseChannelRange } from './filterChannels';
import { buildGridScene, findSpot, findSwitched, type GridSwitch, measureGrid, moveCursor, toSpot } from './gridScene';
import {
  AudioMatrixAxis,
  type AudioMatrixCell,
  findFirstOutputSlot,
  genHeaderData,
  groupAudioChannelsByCard,
} from './matrixChannels';
import { handleClearAll, switchChannels, toggleCrosspoint } from './matrixCommands';

const [A, ROOM] = ['SIM30006A', 'SIM30006M'];
/**
 * With 6 as the first output slot, the cards in slots 6 and 7 are expected to be numbered 1 and 2.
 */
const TRAITS = { isPluginCardDevice: true, outSlotStart: 6 };

/**
 * The fourth field of a key is the interface, by which a later test picks its row. The last field
 * is 1 for a channel that can be used.
 */
const channel = (interfaceId: number, channelIndex: number, slot = 0, type = AudioCardType.video): AudioMatrixCell => ({
  key: `${slot},0,${channelIndex},${interfaceId},1`,
  index: channelIndex,
  interfaceId,
  channelIndex,
  card: { name: type === AudioCardType.dante ? 'DANTE' : 'OUT', slot, type },
  interfaceName: `Interface ${interfaceId}`,
  name: `CH ${channelIndex + 1}`,
  state: undefined,
  channelType: AudioChannelType.TX,
  isMute: 0,
  testAudioEnable: 0,
});
/**
 * Boils the cards down to their names and the sizes of their groups. The given traits are spread
 * last, so they win over `TRAITS`.
 */
const nameGroups = (channels: AudioMatrixCell[], traits: Partial<typeof TRAITS & { danteGroupNum: number }> = {}) =>
  groupAudioChannelsByCard({ channels, ...TRAITS, ...traits }).map(({ name, interfaces }) => [
    name,
    ...interfaces.map((group) => `${group.name} ${group.channels.length}`),
  ]);

test('Dante channels stand in groups, and cards of one name get the numbers of their slots', () => {
  const dante = Array.from({ length: 6 }, (_, at) => channel(301, at, 100, AudioCardType.dante));
  expect(nameGroups(dante)).toEqual([['DANTE', 'Dante(1-2) 2', 'Dante(3-4) 2', 'Dante(5-6) 2']]);
  // The last group is named after its full range, 5 to 8, though only channels 5 and 6 exist.
  expect(nameGroups(dante, { danteGroupNum: 4 })).toEqual([['DANTE', 'Dante(1-4) 4', 'Dante(5-8) 2']]);
  // Three channels on two interfaces share slot 6, and one is in slot 7. All cards are called OUT,
  // so only the slot tells them apart.
  const outputs = [channel(101, 0, 6), channel(101, 1, 6), channel(102, 0, 6), channel(109, 0, 7)];
  expect(nameGroups(outputs)).toEqual([
    ['OUT 1', 'Interface 101 2', 'Interface 102 1'],
    ['OUT 2', 'Interface 109 1'],
  ]);
  // Without plug-in cards the slot does not divide them, and the one name makes one card.
  expect(nameGroups(outputs, { isPluginCardDevice: false })).toHaveLength(1);
});

test('output cards keep their numbers while the first output slot is empty', () => {
  // Describes two neighbouring slots, so the outputs have slots 6 and 7.
  const slots = (kind: string, type: number, first: number) =>
    `<${kind}CardSlots InterfaceType="${type}"><Slot Index="${first}"/><Slot Index="${first + 1}"/>
      <Subcards><Subcard ModelId="31040"/></Subcards></${kind}CardSlots>`;
  const described = describedBy({
    'device/slot.xml': `<Device><Slots>${slots('Input', 2, 0)}${slots('Output', 4, 6)}</Slots></Device>`,
  });
  // Only the fields needed here are filled in, and the cast lets this partial record pass the type
  // check. The card is in the second output slot.
  const output = { interfaceIdObj: { slotId: 7 }, auxiliaryInfo: { connectorInfo: { interfaceType: 4 } } } as never;
  // The description decides over the cards that are present: 6, not 7. Without it the slot of the
  // present card counts, and without any card the result is 0.
  expect(findFirstOutputSlot(described, [output])).toBe(6);
  expect(findFirstOutputSlot(undefined, [output])).toBe(7);
  expect(findFirstOutputSlot(undefined, [])).toBe(0);
});

// A missing number is filled from the other one, so ":5" means 5 to 5. With no number at all the
// range is 1 to 64, with or without a colon.
test.for([
  ['Camera 1:3-8', { name: 'Camera 1', first: 3, last: 8 }],
  ['Camera 1：3-8', { name: 'Camera 1', first: 3, last: 8 }],
  [':5', { name: '', first: 5, last: 5 }],
  ['Line:', { name: 'Line', first: 1, last: 64 }],
  ['Line in', { name: 'Line in', first: 1, last: 64 }],
] as const)('the range "%s" is %j', ([text, range]) => {
  expect(parseChannelRange(text)).toEqual(range);
});

test('lines that cannot be read are left out alone, and a useless channel is none', () => {
  const [first, second, third] = ['0,0,0,1,1', '0,0,1,1,0', '0,0,5,1,1'];
  // Three lines have to go: the column without a header, the row whose header is no key, and the
  // row with two values for three columns. The first row `[0, 1, 1]` thus loses its middle value
  // and becomes `[0, 1]`.
  const matrix = toWholeMatrix({
    columnHeader: [first, null, second],
    rowHeader: [first, 'nonsense', second, third],
    matrixData: [
      [0, 1, 1],
      [1, 0, 0],
      [1, 0],
      [1, 1, 0],
    ],
  });
  expect(matrix).toEqual({
    columnHeader: [first, second],
    rowHeader: [first, third],
    matrixData: [
      [0, 1],
      [1, 0],
    ],
  });
  expect(toWholeMatrix(null).matrixData).toEqual([]);
  // The map knows no interface, so no cards come out. The 1 in `inValids` is the place of
  // `second`, whose key ends in 0.
  const { cards, inValids } = genHeaderData([first, second, third], new Map(), AudioMatrixAxis.row, TRAITS);
  expect([cards, inValids]).toEqual([[], [1]]);
});

async function start(sn: string) {
  const page = await startLiveConsole();
  if (sn === ROOM) {
    openProject('PRJ3');
    await untilLoaded();
  }
  // The matrix has to be in the store before `matrix` is called, or that fails the test.
  await deviceManager.reloadSections(sn, [Key.audioMatrixData]);
  // A function and not a value, so that each call sees what the store holds by then, including
  // changes not yet answered.
  const matrix = () => deviceManager.getDeviceStoreByKey(sn, Key.audioMatrixData) ?? expect.unreachable();
  const listCards = (axis: AudioMatrixAxis) => {
    const byId = new Map(readDeviceInterfaceList(sn).map((record) => [record.interfaceId, record]));
    const headers = axis === AudioMatrixAxis.row ? matrix().rowHeader : matrix().columnHeader;
    // Groups of eight turn the 64 Dante channels of the room into eight groups.
    return genHeaderData(headers, byId, axis, { ...TRAITS, danteGroupNum: sn === ROOM ? 8 : undefined }).cards;
  };
  const build = (isCollapsed = false) =>
    buildGridScene({
      matrix: matrix(),
      isCollapsed,
      rowCards: listCards(AudioMatrixAxis.row),
      columnCards: listCards(AudioMatrixAxis.col),
    });
  return { ...page, matrix, listCards, build };
}

test('a crosspoint replaces the one of its column, and a refusal brings back what was there', async () => {
  const { service, toasts, build, device } = await start(A);
  const scene = build();
  const [row, other] = scene.rows.flatMap((line) => line.channel ?? []);
  const column = scene.columns.find(({ channel: one }) => one?.interfaceId === 101)?.channel;
  if (!row || !other || !column) return expect.unreachable();
  // Gives the keys of the rows that feed the column. It compares keys, not line numbers, and
  // returns a list so that a second feed would show up too.
  const feed = () => {
    const { rows, columns, points } = build();
    return points.flatMap((point) =>
      columns[point.column]?.channel?.key === column.key ? rows[point.row]?.channel?.key : [],
    );
  };

  await toggleCrosspoint(A, row.key, column.key);
  await toggleCrosspoint(A, other.key, column.key);
  expect([feed(), device(A).audioRoutes[column.key]]).toEqual([[other.key], other.key]);
  // The three refusals are for the three changes that follow: a toggle, the clearing and another
  // toggle. Each leaves one toast, hence the 3 further down.
  service.faults.add({
    kind: 'refusal',
    endpoint: 'POST audio/matrix-mapping',
    code: ReplyCode.badParameter,
    times: 3,
  });
  // Not awaited yet, because the next line checks that the page shows the new feed before the
  // device has answered.
  const refused = toggleCrosspoint(A, row.key, column.key);
  expect(feed()).toEqual([row.key]);
  await refused;
  expect(feed()).toEqual([other.key]);
  const connected = build().points.length;
  const clearing = handleClearAll(A);
  expect(build().points).toEqual([]);
  await clearing;
  // `other` feeds the column already, so this asks for silence. As it is refused, the feed stays.
  await toggleCrosspoint(A, other.key, column.key);
  expect([build().points.length, feed(), toasts.length]).toEqual([connected, [other.key], 3]);

  // Only the answer gets lost, so the device has the new feed.
  service.faults.add({ kind: 'cutOff', endpoint: 'POST audio/matrix-mapping', times: 1 });
  // The page may learn the device's state only after the toggle has returned, so the feed is
  // polled.
  await toggleCrosspoint(A, row.key, column.key);
  await expect.poll(feed).toEqual([row.key]);

  await handleClearAll(A);
  expect([build().points, device(A).audioRoutes]).toEqual([[], {}]);
  // Clearing a matrix that is already empty must end without an error.
  expect(await handleClearAll(A)).toBeUndefined();
});

test.each(['is late', 'is lost'])(
  'a column is silent when the page says so, also if a request before it %s',
  async (fate) => {
    const { service, matrix, device } = await start(A);
    const [row = '', other = ''] = matrix().rowHeader;
    const [column = '', another = ''] = matrix().columnHeader;
    await handleClearAll(A);
    await toggleCrosspoint(A, row, column);
    // The fault hits one request, the first to be sent. When late, that is the one for the other
    // column; when lost, it is the first of the two toggles below.
    const fault = fate === 'is lost' ? { kind: 'disconnect' as const } : { kind: 'delay' as const, delayMs: 300 };
    service.faults.add({ ...fault, endpoint: 'POST audio/matrix-mapping', times: 1 });
    // The device is busy with this one while the others wait.
    const earlier = fate === 'is late' ? [toggleCrosspoint(A, row, another)] : [];
    // The first toggle of `other` connects it and the second takes it away, so the page ends with
    // silence. If the first is lost, the device may still have `row` there, and the second must
    // silence that as well.
    await Promise.all([...earlier, toggleCrosspoint(A, other, column), toggleCrosspoint(A, other, column)]);
    expect(device(A).audioRoutes[column]).toBeUndefined();
  },
);

test('a column is silenced though a row that it had before is gone', async () => {
  const { service, matrix, device } = await start(ROOM);
  const [column = ''] = matrix().columnHeader;
  const [other = ''] = matrix().rowHeader;
  // The last channel of interface 301 is taken because it is the one to vanish when the module
  // shrinks to 32 channels.
  const row = matrix().rowHeader.findLast((header) => header.split(',')[3] === '301') ?? '';
  await toggleCrosspoint(ROOM, row, column);
  await toggleCrosspoint(ROOM, other, column);
  service.cause(ROOM, 'danteModule', { channelCount: 32 });
  await deviceManager.reloadSections(ROOM, [Key.audioMatrixData]);
  // Makes sure that the row is really gone, since otherwise the rest would prove nothing.
  expect(matrix().rowHeader).not.toContain(row);
  await toggleCrosspoint(ROOM, other, column);
  expect(device(ROOM).audioRoutes[column]).toBeUndefined();
});

test('the headers switch all channels of a channel, an interface or a card, and are on when all these are', async () => {
  const { service, build, listCards, device } = await start(ROOM);
  expect(listCards(AudioMatrixAxis.row).find(({ name }) => name === 'DANTE')?.interfaces).toHaveLength(8);
  const scene = build();
  const line = scene.rows.findIndex(({ card }) => card.name === 'DANTE');
  const group: GridSwitch = { axis: AudioMatrixAxis.row, line, level: 'group', name: 'isMute' };
  // Reads the state anew before each press, since a switch that is on sends 0 and one that is off
  // sends 1.
  const press = async (pressed: GridSwitch) => {
    const { channels = [], isOn } = findSwitched(build(), pressed) ?? {};
    await switchChannels(ROOM, channels, { [pressed.name]: isOn ? 0 : 1 });
  };
  // Counts on the device, not on the page, and only the receiving channels of the Dante interface.
  const countMuted = () =>
    device(ROOM)
      .interfaceList.find(({ interfaceId }) => interfaceId === 301)
      ?.audio?.channelInfo.filter(({ isMute, channelType }) => isMute && channelType === AudioChannelType.RX).length;
  await press(group);
  expect([countMuted(), findSwitched(build(), group)?.isOn]).toEqual([8, true]);
  // The line is the first of its group, and its channel was just muted. This press frees it, which
  // leaves 7 of 8, so the group's switch goes off.
  await press({ ...group, level: 'channel' });
  expect([countMuted(), findSwitched(build(), group)?.isOn]).toEqual([7, false]);
  // A card that is muted only in part counts as off, so the press mutes all 64 channels and does
  // not free the 7.
  await press({ ...group, level: 'card' });
  expect(countMuted()).toBe(64);
  // The card is on by now, so the next press would free it. After the refusal it must be on again.
  service.faults.add({ kind: 'refusal', endpoint: 'POST audio/matrix-base', code: ReplyCode.badParameter, times: 1 });
  await press({ ...group, level: 'card' });
  expect(findSwitched(build(), { ...group, level: 'card' })?.isOn).toBe(true);

  // The name matches any interface that contains "player", in either case, and 7-8 keeps the
  // channel indexes 6 and 7.
  const inputs = filterChannels(listCards(AudioMatrixAxis.row), { kind: AudioCardType.video, range: 'player:7-8' });
  const listed = inputs.flatMap(({ interfaces }) =>
    interfaces.map(({ name, channels }) => `${name} ${channels.length}`),
  );
  // The last channel of this device is marked as useless, so it is missing.
  expect(listed).toContain('USB player 1');
  expect(listed).toContain('HDR player 2');
});

test('pointer and arrow keys find the same crosspoints and switches', async () => {
  const { build } = await start(A);
  const scene = build();
  const measures = measureGrid(false, scene);
  const { headers, unitPx } = measures;
  // With the sizes for a mouse both headers are equally deep, 90 + 134 + 104 = 328 pixels, so this
  // one number serves for x and y.
  const headerPx = headers[AudioMatrixAxis.row].depthPx;
  const at = (x: number, y: number, scroll = { x: 0, y: 0 }) => findSpot(scene, measures, scroll, { x, y });
  // Across, 1 pixel plus 24 scrolled gives column 1. Down, 48 pixels give row 2.
  expect(at(headerPx + 1, headerPx + 2 * unitPx, { x: unitPx, y: 0 })).toEqual({ row: 2, column: 1 });
  expect(at(1, 1)).toBeUndefined();
  // Two switches on each of three levels make six steps outwards from the crosspoints.
  const outwards = [-1, -2, -3, -4, -5, -6].map((column) => toSpot({ row: 0, column }, measures));
  // In the channel part, muting starts at 286 and the test sound at 306. So 323 hits the test
  // sound and 303 the muting, in the order of the first two steps.
  const pressed = [headerPx - 5, headerPx - 25].map((x) => at(x, headerPx + 5));
  expect(pressed).toEqual(outwards.slice(0, 2));
  expect(outwards.map((spot) => spot && 'level' in spot && `${spot.level} ${spot.name}`)).toEqual(
    ['channel', 'group', 'card'].flatMap((level) => [`${level} testAudioEnable`, `${level} isMute`]),
  );
  // The switches of a card stay in view with its name.
  const { first = 0 } = scene.rows[0]?.cardSpan ?? {};
  const mute = outwards[5];
  // Scrolled by one row, the card's switches have moved down to its second line. At 55 pixels the
  // pointer is on muting, which reaches from 48 to 68.
  expect(at(55, headerPx + 5, { x: 0, y: unitPx })).toEqual({ ...mute, line: first + 1 });
  // With the larger switches of a finger, those of a column's card lie side by side, and stay with it to its end.
  const large = measureGrid(true, scene);
  const { count = 0 } = scene.columns[0]?.cardSpan ?? {};
  // A height of 30 is within the card's part, which is 64 deep when flat, and below its name of 20
  // pixels.
  const pressTop = (x: number, scrolledPx: number) =>
    findSpot(scene, large, { x: scrolledPx, y: 0 }, { x: large.headers[AudioMatrixAxis.row].depthPx + x, y: 30 });
  for (const [name, x] of [
    ['isMute', 5],
    ['testAudioEnable', 50],
  ] as const) {
    expect(pressTop(x, 0)).toMatchObject({ level: 'card', name, line: Math.floor(x / 44) });
    // Scrolled so far, just the card's last two columns are left, which is the room that both
    // switches need.
    expect(pressTop(x, (count - 2) * 44)).toMatchObject({ level: 'card', name });
  }
  // Nine steps to the left end at the sixth, the outermost switch.
  const corner = moveCursor(scene, measures, { row: 0, column: 0 }, { x: -9, y: 0 });
  expect(corner).toEqual({ row: 0, column: -6 });
  // From the header of the rows the cursor cannot go up into that of the columns, so it is never
  // in both at once.
  expect(moveCursor(scene, measures, corner, { x: 0, y: -1 })).toEqual(corner);
});
