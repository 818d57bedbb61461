/*
 * Checks the functions that turn layers, inputs, pictures, presets, screens and function keys into
 * what the desk is sent. The small factories below build partial records and cast them, so a test
 * states just the fields that matter to it. Layers and inputs are first made into records and
 * then, in some tests, passed on to a second step that sorts or marks them, as the sender does
 * with layers. Shared inputs are spread into new objects when a test needs another state, so the
 * tests do not affect one another.
 */
import { expect, test } from 'vitest';
import { deskScreen, deskShare } from '../../../../tests/support/commandWorker';
import { ActiveRegion } from '../../foundation/enums/businessSnapshot';
import { ConsoleKeyCode } from '../../foundation/enums/desk';
import { DeviceWorkMode } from '../../foundation/enums/device';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { SignalState } from '../../foundation/enums/interface';
import { RegionUsage } from '../../foundation/enums/keyArea';
import { ScreenSortWay, ScreenType } from '../../foundation/enums/screen';
import { LayerSourceTabLabel, LayerSourceType, PictureType, SourceLinkMode } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { LayerRecord } from '../../foundation/types/layer';
import type { SourceBackupRecord } from '../../foundation/types/sourceBackup';
import { withBackupFlags } from './backupFlags';
import { computeFuncKeyStates } from './funcKeyStates';
import { type PanelPicture, toPanelInputRecords, toPanelPictureRecords } from './inputRecords';
import { markBackgroundPicture, sortPanelLayers, toPanelLayerRecords } from './layerRecords';
import type { ManagedScreen } from './managedScreens';
import { toPanelPresetRecords } from './presetRecords';
import { type ScreenOrder, sortPanelScreens } from './sortPanelScreens';

const { normal, aux, fill, logo, bkg, cut, mvr, osd } = LayerTypeBit;
const { input, crop, BKG, PGM } = LayerSourceType;

const anInput = (interfaceId: number, fields: object = {}) =>
  ({ interfaceId, general: { name: `in${interfaceId}` }, state: SignalState.haveSignal, ...fields }) as InterfaceRecord;
/**
 * The ids of the two inputs and their crops are crossed on purpose: input 1 has crop 2, and input
 * 2 has crop 1. Code that looked up a crop id among the inputs would find the wrong one and fail
 * the source type tests.
 */
const PLAIN = anInput(1, { crops: [{ cropId: 2, name: 'plain crop' }] });
const LINKED = anInput(2, { linkInfo: { isLink: SourceLinkMode.link }, crops: [{ cropId: 1, name: 'linked crop' }] });

/**
 * Each layer gets the id 7, so tests that make several have to tell them apart by serial or type.
 */
const aLayer = (type: LayerTypeBit, { enable = 1, serial = 1, sourceType = input, sourceId = 1 } = {}) =>
  ({
    layerId: 7,
    layerIdObj: { type, attachScreenId: 3, screenGuid: 'main', sceneType: 4 },
    general: { name: 'Own name' },
    source: { general: { sourceType, sourceId } },
    enable,
    serial,
  }) as LayerRecord;

const aScreen = (guid: string, screenId: number, fields: Partial<ManagedScreen> = {}): ManagedScreen => ({
  ...deskScreen(guid),
  screenId,
  selected: 0,
  activeRegion: ActiveRegion.INACTIVATED,
  ...fields,
});

// A layer is selected when the set holds its device and id joined by an underscore, here A_7.
test('a layer record', () => {
  expect(toPanelLayerRecords('A', [aLayer(normal)], [PLAIN], new Set(['A_7']))).toEqual([
    {
      id: 7,
      name: 'Own name',
      type: normal,
      serial: 1,
      enable: 1,
      selected: 1,
      index: [],
      attachScreenId: 3,
      attachScreenUid: 'main',
      region: 4,
      deviceSn: 'A',
      originId: 'A',
      sourceType: input,
      sourceId: 1,
    },
  ]);
});

// An undefined name stands for a layer that gets no record: the list is then empty and has no
// first element. A background stays on the keys even when disabled, while a logo has to be
// enabled.
test.each([
  [normal, 0, undefined],
  [aux, 1, 'Own name'],
  [fill, 1, 'Own name'],
  [logo, 1, 'LOGO'],
  [logo, 0, undefined],
  [bkg, 0, 'BKG'],
  [cut, 1, undefined],
  [mvr, 1, undefined],
  [osd, 1, undefined],
])('a layer of type %i with enable %i is on the keys as %s', (type, enable, name) => {
  expect(toPanelLayerRecords('A', [aLayer(type, { enable })])[0]?.name).toBe(name);
});

// Type 10 is expected wherever the source belongs to the linked input, be it the input itself or
// its crop. The PGM row has the same id 2 but keeps its type, so the id alone must not decide. The
// value 999 is for pictures on a background layer; the same picture on a logo layer stays BKG.
test.each([
  ['a plain input', normal, input, 1, input],
  ['a linked input', normal, input, 2, 10],
  ['the crop of a plain input', normal, crop, 2, crop],
  ['the crop of a linked input', normal, crop, 1, 10],
  ['a screen with the id of a linked input', normal, PGM, 2, PGM],
  ['the picture of a background', bkg, BKG, 2, 999],
  ['the picture of a logo', logo, BKG, 2, BKG],
])('source type of a layer that shows %s', (_, type, sourceType, sourceId, expected) => {
  const records = toPanelLayerRecords('A', [aLayer(type, { sourceType, sourceId })], [PLAIN, LINKED]);
  expect(records.map(markBackgroundPicture)[0]?.sourceType).toBe(expected);
});

// Serial 2 before 10 shows that numbers are compared, not text. NaN needs care, because a plain
// subtraction with it gives NaN, which a sort takes as equal.
test('backgrounds come first, then the layers by serial, then those without one', () => {
  const layers = [Number.NaN, 10, 2].map((serial) => aLayer(normal, { serial }));
  const sorted = sortPanelLayers(toPanelLayerRecords('A', [...layers, aLayer(bkg, { serial: 99 })]));
  expect(sorted.map(({ serial }) => serial)).toEqual([99, 2, 10, Number.NaN]);
});

test.each([
  [SignalState.haveSignal, 1, 0],
  [SignalState.astableSignalCopy, 1, 0],
  [SignalState.superLoad, 1, 1],
  [SignalState.noSignal, 0, 0],
])('an interface in state %i and its crop have signal %i and overload %i', (state, signal, overload) => {
  // Each input is followed by its crops, which take over its signal and overload. The linked input
  // keeps its own state here, so the last two records are checked for type and parent alone.
  expect(toPanelInputRecords('A', [{ ...PLAIN, state }, LINKED])).toMatchObject([
    { id: 1, type: input, signal, overload, deviceSn: 'A', originId: 'A' },
    { id: 2, type: crop, signal, overload, parentId: 1 },
    { id: 2, type: 10 },
    { id: 1, type: 10, parentId: 2 },
  ]);
});

// The background picture has id 1 and the logo id 2. Two tabs list the same background picture but
// give it different types.
test.each([
  [LayerSourceTabLabel.Gallery, [[1, BKG]]],
  [LayerSourceTabLabel.Bkg, [[1, 999]]],
  [LayerSourceTabLabel.LogoPicture, [[2, LayerSourceType.Logo]]],
  [LayerSourceTabLabel.InputSource, []],
])('the pictures of tab %s', (tab, expected) => {
  const pictures = [PictureType.BKG, PictureType.LOGO].map(
    (type, at) => ({ pictureId: at + 1, pictureObj: { type }, general: { name: '' } }) as PanelPicture,
  );
  expect(toPanelPictureRecords('A', pictures, tab).map(({ id, type }) => [id, type])).toEqual(expected);
});

test.each([
  ['both have a signal', 1, {}, SignalState.haveSignal, [1, 0]],
  ['backup is off', 0, {}, SignalState.haveSignal, [0, 0]],
  ['the stand-in is dark', 1, {}, SignalState.noSignal, [0, 0]],
  ['the stand-in is dark, switched by hand', 1, { switchMode: 1 }, SignalState.noSignal, [1, 0]],
  ['the stand-in is on air', 1, { usingSourceId: 2 }, SignalState.haveSignal, [1, 1]],
  ['the pair follows another', 1, { parentId: 4 }, SignalState.haveSignal, [0, 0]],
] as const)('backup flags when %s', (_, enable, fields, state, expected) => {
  // The pair names input 2 by the type input, although its record has type 10 because it is
  // linked. The lookup has to find it all the same, or its signal could not matter.
  const ends = { primarySourceId: 1, primarySourceType: input, backupSourceId: 2, backupSourceType: input };
  const pair = { ...ends, usingSourceId: 1, usingSourceType: input, switchMode: 0, ...fields } as SourceBackupRecord;
  const records = toPanelInputRecords('A', [PLAIN, { ...LINKED, state }]);
  const flags = withBackupFlags(records, { enable, backup: [pair] }).map((one) => [one.hasBackup, one.isBackup]);
  expect(flags).toEqual([expected, ...Array(3).fill([0, 0])]);
});

const { none, pgm, pvw, both } = RegionUsage;

// The result is what the devices have in common: pgm and both give pgm, pvw and pgm give none. A
// device without a region is left out rather than counted as none, so pgm and undefined still give
// pgm.
test.each([
  [both, both, both],
  [pgm, both, pgm],
  [both, pvw, pvw],
  [pvw, pgm, none],
  [pgm, undefined, pgm],
  [undefined, undefined, none],
])('a preset in regions %s and %s of two devices is loaded in %s', (first, second, load) => {
  // The scenes have names other than the preset's, which shows that the record takes its name from
  // the preset.
  const sceneInfoList = [first, second].map((currentRegion, at) => ({
    sn: `D${at}`,
    guid: `g${at}`,
    serial: 4,
    name: `name ${at}`,
    currentRegion,
    screens: [],
  }));
  expect(toPanelPresetRecords([{ guid: 'g0', serial: 4, name: 'Four', sceneInfoList }], [], 'P')).toEqual([
    { id: 4, name: 'Four', index: [], load, deviceSn: ['D0', 'D1'], originId: 'P' },
  ]);
});

// With the order 5, 2 the presets left over come by rising id, as 1, 7, and not as 7, 1 as in the
// list. Without an order the list stays as it is.
test.each([
  { order: [], expected: [7, 2, 5, 1] },
  { order: [5, 2], expected: [5, 2, 1, 7] },
])('presets in the order $order', ({ order, expected }) => {
  const presets = [7, 2, 5, 1].map((serial) => ({ guid: '', serial, name: '', sceneInfoList: [] }));
  expect(toPanelPresetRecords(presets, order, 'P').map(({ id }) => id)).toEqual(expected);
});

// In the third row, aux and n2 get the places 0 and 2, and the unknown guid gone takes place 1
// without harm. The rest share place 3 and keep their sorted order. The super screen has the id
// -1, so it comes last by its flag and not by its id.
test.each<[ScreenSortWay, Partial<ScreenOrder> | undefined, string]>([
  [ScreenSortWay.default, undefined, 'n1 n2 led aux super'],
  [ScreenSortWay.createTime, undefined, 'aux n2 led n1 super'],
  [ScreenSortWay.default, { normalOrder: ['aux', 'gone', 'n2'] }, 'aux n2 n1 led super'],
  [
    ScreenSortWay.default,
    { groupOrder: ['super_screen', 'normal_screen'], normalOrder: ['led'], superOrder: ['super'] },
    'super led n1 n2 aux',
  ],
])('screens in way %s and order %j', (way, order, expected) => {
  const screens = [
    aScreen('super', -1, { type: ScreenType.superScreen, isSuperScreen: true }),
    aScreen('aux', 0, { type: ScreenType.AUX, createTime: 1 }),
    aScreen('n2', 2, { createTime: 2 }),
    aScreen('led', 1, { type: ScreenType.LED, createTime: 3 }),
    aScreen('n1', 1, { createTime: 4 }),
  ];
  const sorted = sortPanelScreens(screens, way, order as ScreenOrder);
  expect(sorted.map(({ guid }) => guid).join(' ')).toBe(expected);
});

// State 2 means that the selected screens differ. An AUX screen counts for freezing, which turns 1
// into 2 in the fourth row, but not for pgmEdit, which stays 1. Super screens and those of type
// null do not count for freezing. In splicer mode pgmEdit is 0 and loadToPgm 1, whatever the
// screens and the setting say.
test.each([
  { chosen: [], workMode: DeviceWorkMode.switch, expected: [0, 0, 0, 1, 0, 0, 7] },
  { chosen: ['held'], workMode: DeviceWorkMode.switch, expected: [1, 0, 1, 1, 0, 0, 7] },
  { chosen: ['held', 'black'], workMode: DeviceWorkMode.switch, expected: [2, 2, 2, 1, 0, 0, 7] },
  { chosen: ['held', 'aux'], workMode: DeviceWorkMode.switch, expected: [2, 0, 1, 1, 0, 0, 7] },
  { chosen: ['held', 'super', 'empty'], workMode: DeviceWorkMode.splicer, expected: [1, 0, 0, 1, 0, 1, 7] },
])('function keys with $chosen selected in work mode $workMode', ({ chosen, workMode, expected }) => {
  // No key is given 7 by the computation, so a 7 in the result marks one that was left untouched,
  // here lockpanel.
  const names = ['frz', 'ftb', 'pgmEdit', 'swap', 'save', 'loadToPgm', 'lockpanel'] as const;
  const funcs = names.map((funcName) => ({ funcId: ConsoleKeyCode[funcName], funcName, state: 7 }));
  const screens = [
    aScreen('held', 1, { deviceList: [deskShare('A', { freeze: 1, pgmEdit: 1 })] }),
    aScreen('black', 2, { deviceList: [deskShare('A', { ftb: { enable: 1 } })] }),
    aScreen('aux', 4, { type: ScreenType.AUX }),
    aScreen('super', -1, { isSuperScreen: true }),
    aScreen('empty', 3, { type: ScreenType.null }),
  ].map((screen) => ({ ...screen, selected: Number(chosen.includes(screen.guid)) }));
  const states = computeFuncKeyStates(funcs, { screens, workMode, swapEnable: 1, saveEnable: 0, loadToPgm: 0 });
  expect(states.map(({ state }) => state)).toEqual(expected);
});
