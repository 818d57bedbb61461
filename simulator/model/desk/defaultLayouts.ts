/*
 * Builds the key layout that each console model starts with and tells which key numbers belong to
 * an area. An area is made from two lists, key numbers and functions, which are paired by their
 * place, so a change to the order or length of one shifts what the keys do. The four business
 * areas share one table and are laid out per model, while the function areas use fixed numbers.
 * Small panels keep the business areas single, and large ones join them in pairs.
 */
import { ControlKind, ConsoleKeyCode as Key, KnobPushRodIndex } from '../../../web/veskos/foundation/enums/desk';
import { AreaCombination, ConsoleDeviceModel } from '../../../web/veskos/foundation/enums/deskConfig';
import { CommandCategory } from '../../../web/veskos/foundation/enums/keyArea';
import type { CustomConfig, KeyAreaConfig } from '../../../web/veskos/foundation/types/deskConfig';
import { listDefaultMidiInfos } from './defaultMidiInfos';
import { listDefaultKeyFuncs } from './keys/defaultKeyFuncs';

/**
 * Only the areas are required; a layout may leave the other parts out.
 */
export type DeskLayout = Pick<CustomConfig, 'areaList'> &
  Partial<Pick<CustomConfig, 'keyFuncList' | 'customFuncs' | 'customBinds' | 'musicMIDIInfos'>>;

/**
 * Lists consecutive numbers: `run(73, 4)` gives 73, 74, 75 and 76. It must stay above
 * `MINI_FIXED_AREA`, which calls it while the module loads.
 */
const run = (first: number, count: number) => Array.from({ length: count }, (_, offset) => first + offset);

const KEYS_PER_ROW = 8;
/** By how much the key numbers of one row are larger than those of the row above. */
const ROW_STEP = 16;
/**
 * Four areas of this size fill the keys 0 to 55, which is why the function area of the small
 * console starts at 56.
 */
const MINI_KEYS_PER_AREA = 14;
/**
 * Up to this number an area's keys follow from its position on the panel; areas above it have key
 * numbers listed one by one.
 */
const LAST_BUSINESS_AREA = 8;
/** The key that turns back the page of two joined areas. */
const PAIR_PAGE_UP = 24;

/** The areas in their order, each with the functions of its last keys. */
const BUSINESS_AREAS: [CommandCategory, Key, lastKeys: Key[]][] = [
  [CommandCategory.screen, Key.screen, [Key.pageDown]],
  [CommandCategory.layer, Key.layer, [Key.pageDown]],
  [CommandCategory.input, Key.input, [Key.deviceSwitch, Key.inputSwitch, Key.pageDown]],
  [CommandCategory.preset, Key.preset, [Key.pageDown]],
];

/**
 * The order of this list and the next ones is the order of the keys in an area. It is not free to
 * change, because functions meet key numbers by place alone.
 */
const SHOW_KEYS = [Key.ftb, Key.frz, Key.matchPGM, Key.pgmEdit, Key.save, Key.del, Key.swap, Key.loadToPgm];
const LAYER_KEYS = [Key.layerFullScreen, Key.layerUp, Key.layerDown, Key.layerCopy, Key.layerMirror, Key.sourceBackup];
const PANEL_KEYS = [Key.lockTbar, Key.lockpanel, Key.mvr, Key.media, Key.layerEffectTimeMinus, Key.layerEffectTimeAdd];
const CAMERA_KEYS = [Key.up, Key.down, Key.left, Key.right, Key.ptzPreset1, Key.ptzPreset2, Key.savePresetPosition];
/**
 * Written in the rows of the pad, with three keys in the third row, just like the numbers 233 to
 * 235 that it is paired with.
 */
const NUMBER_PAD = [
  ...[Key.num7, Key.num8, Key.num9, Key.back],
  ...[Key.num4, Key.num5, Key.num6, Key.add],
  ...[Key.num1, Key.num2, Key.num3],
  ...[Key.num0, Key.spot, Key.sub, Key.enter],
];

/** The layout that a console of this model comes with. The page fills in the default events of knobs and faders. */
export function createDefaultLayout(model: ConsoleDeviceModel): DeskLayout {
  // Made once and used twice, so that the MIDI entries are derived from the very areas of this
  // layout.
  const areaList = createAreas(model);
  return {
    areaList,
    keyFuncList: listDefaultKeyFuncs(),
    customBinds: run(KnobPushRodIndex.knob1, KnobPushRodIndex.pushRod8 + 1).map((midiIndex) => ({
      midiType: midiIndex < KnobPushRodIndex.pushRod1 ? ControlKind.knob : ControlKind.pushRod,
      midiIndex,
      open: true,
      bindEventList: [],
    })),
    musicMIDIInfos: listDefaultMidiInfos(areaList),
  };
}

function createAreas(model: ConsoleDeviceModel): KeyAreaConfig[] {
  if (model === ConsoleDeviceModel.orlanmini) return createMiniAreas();
  // A model that is neither small nor mini gets the large panel.
  const isSmall = model === ConsoleDeviceModel.orlan || model === ConsoleDeviceModel.skelda;
  return isSmall ? createSmallPanelAreas() : createLargePanelAreas();
}

/**
 * The table's own last keys are replaced with a single page key, so the input area has no switch
 * keys here. The function area has eight keys but six functions, which leaves keys 62 and 63
 * unbound.
 */
const createMiniAreas = () => [
  ...BUSINESS_AREAS.map(([type, mode], place) =>
    businessArea(place + 1, [type, mode, [Key.pageDown]], run(place * MINI_KEYS_PER_AREA, MINI_KEYS_PER_AREA)),
  ),
  functionArea(6, run(56, 8), LAYER_KEYS),
];

/** The function keys that the small console has, whatever its configuration says. */
export const MINI_FIXED_AREA = functionArea(6, run(69, 14), [
  ...[Key.del, Key.loadToPgm, Key.pgmEdit, Key.matchPGM, Key.save, Key.ftb, Key.frz],
  ...[Key.unbind, Key.ctrl, Key.lockpanel, Key.lockTbar, Key.swap, Key.cut, Key.take],
]);

/**
 * The areas 1 to 4 take eight keys from each of their two rows. Function keys fill numbers to the
 * right of them, such as 73 to 76 beside the row that ends at 71.
 */
const createSmallPanelAreas = () => [
  ...BUSINESS_AREAS.map((kind, place) => businessArea(place + 1, kind, listPanelKeys(place + 1))),
  functionArea(10, [...run(73, 4), ...run(89, 4)], SHOW_KEYS),
  functionArea(11, [...run(105, 3), ...run(121, 4)], [...LAYER_KEYS, Key.ctrl]),
  functionArea(12, [...run(77, 3), ...run(93, 3)], PANEL_KEYS),
  functionArea(13, [125, 127], [Key.cut, Key.take]),
];

const createLargePanelAreas = () => [
  ...BUSINESS_AREAS.map((kind, place) => {
    // Joined areas carry the odd number of their pair: the layer area, at place 1, becomes area 3
    // and takes the keys of area 4 as well.
    const areaFixId = 2 * place + 1;
    const keys = [...listPanelKeys(areaFixId), ...listPanelKeys(areaFixId + 1)];
    const area = businessArea(areaFixId, kind, keys);
    // The pair has 32 keys, and its last one already turns the page forward. Place 24 ends the
    // first row of the second half; for the screen area that is key 39.
    const keyList = area.keyList.map((key) => (key.keyIndex === PAIR_PAGE_UP ? { ...key, keyMode: Key.pageUp } : key));
    return { ...area, keyList, combination: AreaCombination.combination };
  }),
  functionArea(
    9,
    [128, 130, 132, 134, 144, 146, 148, 150, ...run(160, 8), ...run(176, 8)],
    [...run(Key.doraziShowPic, 8), ...CAMERA_KEYS, ...run(Key.putTimeCodeSource, 4), ...run(Key.cuePlay, 5)],
  ),
  functionArea(
    10,
    [193, 209, 225, 241].flatMap((first) => run(first, 7)),
    [Key.ctrl, ...LAYER_KEYS, ...SHOW_KEYS],
  ),
  functionArea(11, [...run(201, 4), ...run(217, 4), ...run(233, 3), ...run(249, 4)], NUMBER_PAD),
  functionArea(12, [...run(205, 3), ...run(221, 3)], PANEL_KEYS),
  functionArea(13, [253, 255], [Key.cut, Key.take]),
];

/** The keys that belong to an area on this model, whatever a configuration has placed on them. */
export function listKeyNumbers(
  model: ConsoleDeviceModel,
  { areaFixId, combination }: Pick<KeyAreaConfig, 'areaFixId' | 'combination'>,
): number[] {
  const isMini = model === ConsoleDeviceModel.orlanmini;
  // Worked out from the panel and not from the default layout, because on a large panel the
  // default holds joined pairs only. Area 2 would not be found there, though a configuration can
  // split a pair.
  if (!isMini && areaFixId <= LAST_BUSINESS_AREA) {
    const partner = combination ? listPanelKeys(areaFixId + 1) : [];
    return [...listPanelKeys(areaFixId), ...partner];
  }
  // An area that the model does not have yields an empty list.
  const area = createAreas(model).find((candidate) => candidate.areaFixId === areaFixId);
  return area?.keyList.map(({ keyCode }) => keyCode) ?? [];
}

/** The numbers of an area's keys. Each area has two rows, and four of them stand side by side. */
function listPanelKeys(areaFixId: number): number[] {
  // Areas 5 to 8 lie beside 1 to 4 in the same rows, eight keys further on. Area 6 starts at 1 * 2
  // * 16 + 8 = 40, so it has the keys 40 to 47 and 56 to 63.
  const first = ((areaFixId - 1) % 4) * 2 * ROW_STEP + (areaFixId > 4 ? KEYS_PER_ROW : 0);
  return [...run(first, KEYS_PER_ROW), ...run(first + ROW_STEP, KEYS_PER_ROW)];
}

function businessArea(areaFixId: number, [type, mode, lastKeys]: (typeof BUSINESS_AREAS)[number], keys: number[]) {
  // The special keys take the end of the area and the business function fills the rest. With 16
  // keys the input area has 13 input keys, followed by its three others. There must be at least as
  // many keys as special ones, or the last of these would drop out.
  const modes = [...keys.slice(lastKeys.length).map(() => mode), ...lastKeys];
  return { ...functionArea(areaFixId, keys, modes), areaType: type };
}

/**
 * Pairs each key number with the function at the same place and counts `keyIndex` from 1. Keys
 * without a function become `unbind`, and surplus functions are dropped without notice.
 */
function functionArea(areaFixId: number, keys: number[], modes: Key[]): KeyAreaConfig {
  return {
    areaFixId,
    areaType: CommandCategory.custom,
    combination: AreaCombination.non_combination,
    keyList: keys.map((keyCode, place) => ({
      keyCode,
      keyIndex: place + 1,
      pageIndex: 0,
      keyMode: modes[place] ?? Key.unbind,
    })),
  };
}
