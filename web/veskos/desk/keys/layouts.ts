// The places and numbers of the keys on each model of the desk.
import { freeze } from 'immer';
import { ConsoleKeyCode as Key } from '../../foundation/enums/desk';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { KeyLight } from '../../foundation/enums/deskKeys';
import { CommandCategory, ScreenNumber } from '../../foundation/enums/keyArea';
import type { KeyArea, KeyButton } from '../../foundation/types/deskKeys';
import { CONSOLE_CONSTANTS as SIZES } from '../constants';

/** The areas of a desk with their keys. A layout is never changed: to fill it with texts and states, take a copy. */
export type PanelLayout = readonly KeyArea[];

type Rectangle = [x: number, y: number, width: number, height: number];
type Shape = Partial<Pick<KeyButton, 'width' | 'height' | 'bgShape'>>;

const WIDE: Shape = { width: `${2 * SIZES.KEY_SIZE}px`, bgShape: 'horizontal' };
const TALL: Shape = { height: `${2 * SIZES.KEY_SIZE}px`, bgShape: 'vertical' };
const TAKE_KEY: Shape = { width: '92px', bgShape: 'horizontal' };

const FIRST_BAR_KEY = 1000;
/** The distance between the numbers of a key and of the one below it. */
const ROW_STEP = 16;
const KEYS_PER_ROW = 8;

const COLUMN = SIZES.KEY_SIZE + SIZES.KEY_GAP;
const BUSINESS_ROW = SIZES.KEY_SIZE + SIZES.ROW_GAP;
const FUNCTION_ROW = SIZES.KEY_SIZE + SIZES.AREA_GAP;
const PAIR_STEP = 2 * SIZES.AREA_HEIGHT + 2 * SIZES.AREA_GAP + SIZES.BAR_HEIGHT + SIZES.PAIR_GAP;
/** The height at which the two lower rows begin in a function area that stands beside a whole pair of areas. */
const LOWER_ROWS = SIZES.PARTNER_STEP;

/** Makes keys side by side. `columns` are counted from 0, and by default the keys stand close together. */
function row(y: number, keys: readonly number[], columns?: readonly number[], shape: Shape = {}): Partial<KeyButton>[] {
  return keys.map((key, place) => ({ key, x: (columns?.[place] ?? place) * COLUMN, y, ...shape }));
}

const run = (first: number, count: number) => Array.from({ length: count }, (_, offset) => first + offset);

function createArea(screenId: ScreenNumber, place: Rectangle, keys: Partial<KeyButton>[], area: Partial<KeyArea> = {}) {
  const [x, y, width, height] = place;
  const pageSize = keys.filter(({ isBar }) => !isBar).length;
  let index = 0;
  const children = keys.map((key) => ({
    key: 0,
    index: key.isBar ? -1 : ++index,
    text: '',
    x: 0,
    y: 0,
    type: '',
    state: KeyLight.dark,
    icon: '',
    areaFixId: screenId,
    ...key,
  }));
  return { screenId, x, y, width, height, currentIndex: 0, pageSize, children, ...area };
}

/** Makes an area of objects. Two areas share the strip of titles between them, so the lower one has its bar first. */
function createBusinessArea(screenId: ScreenNumber): KeyArea {
  const [column, place] = [Math.floor((screenId - 1) / 4), (screenId - 1) % 4];
  const isLower = place % 2 === 1;
  const first = place * 2 * ROW_STEP + column * KEYS_PER_ROW;
  const keys = [...row(0, run(first, KEYS_PER_ROW)), ...row(BUSINESS_ROW, run(first + ROW_STEP, KEYS_PER_ROW))];
  const bar = {
    key: FIRST_BAR_KEY + screenId - 1,
    isBar: true,
    width: `${SIZES.BAR_WIDTH}px`,
    x: isLower ? SIZES.BAR_WIDTH - 2 * SIZES.BAR_INSET : 0,
    y: isLower ? -(SIZES.BAR_HEIGHT + SIZES.AREA_GAP) : SIZES.AREA_HEIGHT + SIZES.AREA_GAP,
  };
  const y = Math.floor(place / 2) * PAIR_STEP + (isLower ? SIZES.PARTNER_STEP : 0);
  return createArea(
    screenId,
    [column * SIZES.COLUMN_STEP, y, SIZES.ROW_WIDTH, SIZES.AREA_HEIGHT],
    isLower ? [bar, ...keys] : [...keys, bar],
  );
}

const createFunctionArea = (screenId: ScreenNumber, place: Rectangle, keys: Partial<KeyButton>[], area?: object) =>
  createArea(screenId, place, keys, { areaType: CommandCategory.custom, ...area });

/** The page size of two areas of function keys that count their keys as one run. */
const SHARED_RUN = { pageSize: 15 };
const continueFrom = (first: number, keys: Partial<KeyButton>[]) =>
  keys.map((key, place) => ({ ...key, index: first + place }));

/** The panel of the consoles with one column of business areas. */
export const SMALL_PANEL_LAYOUT: PanelLayout = freeze(
  [
    ...run(ScreenNumber.screen1, 4).map(createBusinessArea),
    createFunctionArea(
      ScreenNumber.screen10,
      [666, 501, 288, 134],
      [...row(0, run(73, 4)), ...row(FUNCTION_ROW, run(89, 4))],
      SHARED_RUN,
    ),
    createFunctionArea(
      ScreenNumber.screen11,
      [666, 649, 288, 134],
      continueFrom(9, [...row(0, run(105, 3)), ...row(FUNCTION_ROW, run(121, 3)), ...row(14, [124], [3], TALL)]),
      SHARED_RUN,
    ),
    createFunctionArea(
      ScreenNumber.screen12,
      [1000, 501, 212, 134],
      [...row(0, run(77, 3)), ...row(FUNCTION_ROW, run(93, 3))],
    ),
    createFunctionArea(
      ScreenNumber.screen13,
      [1000, 723, 229, 46],
      [
        { key: 125, ...TAKE_KEY },
        { key: 127, x: 122, ...TAKE_KEY },
      ],
    ),
  ],
  true,
);

/** The panel of the consoles with two columns of business areas. */
export const LARGE_PANEL_LAYOUT: PanelLayout = freeze(
  [
    ...run(ScreenNumber.screen1, 8).map(createBusinessArea),
    createFunctionArea(
      ScreenNumber.screen9,
      [1332, 0, 592, 341.5],
      [
        ...row(0, [128, 130, 132, 134], [0, 2, 4, 6], WIDE),
        ...row(BUSINESS_ROW, [144, 146, 148, 150], [0, 2, 4, 6], WIDE),
        ...row(LOWER_ROWS, run(160, KEYS_PER_ROW)),
        ...row(LOWER_ROWS + BUSINESS_ROW, run(176, KEYS_PER_ROW)),
      ],
    ),
    createFunctionArea(
      ScreenNumber.screen10,
      [1332, 501, 592, 282],
      [193, 209, 225, 241].flatMap((first, place) => [
        ...row(place * FUNCTION_ROW, [first], [0], WIDE),
        ...row(place * FUNCTION_ROW, run(first + 1, 6), run(2, 6)),
      ]),
    ),
    createFunctionArea(
      ScreenNumber.screen11,
      [1998, 501, 288, 282],
      [
        ...row(0, run(201, 4)),
        ...row(FUNCTION_ROW, run(217, 4)),
        ...row(2 * FUNCTION_ROW, run(233, 3)),
        ...row(3 * FUNCTION_ROW, run(249, 3)),
        ...row(162, [252], [3], TALL),
      ],
    ),
    createFunctionArea(
      ScreenNumber.screen12,
      [2332, 501, 212, 134],
      [...row(0, run(205, 3)), ...row(FUNCTION_ROW, run(221, 3))],
    ),
    createFunctionArea(ScreenNumber.screen13, [2302, 723, 229, 46], row(0, [253, 255], [0, 2], WIDE)),
  ],
  true,
);

export const MINI_LAST_BUSINESS_AREA_ID = ScreenNumber.screen4;
export const MINI_FN_AREA_ID = ScreenNumber.screen6;

const MINI_COLUMN = 80;
const MINI_KEYS_PER_ROW = 7;
const MINI_BUSINESS_COLUMN = 110;
const MINI_BUSINESS_STEP = 165;

/** The areas of business objects of the small console. */
export const MINI_PANEL_AREAS: PanelLayout = freeze(
  run(ScreenNumber.screen1, MINI_LAST_BUSINESS_AREA_ID).map((screenId, place) =>
    createArea(
      screenId,
      [0, place * MINI_BUSINESS_STEP, MINI_KEYS_PER_ROW * MINI_BUSINESS_COLUMN, 140],
      run(place * 2 * MINI_KEYS_PER_ROW, 2 * MINI_KEYS_PER_ROW).map((key, at) => ({
        key,
        x: (at % MINI_KEYS_PER_ROW) * MINI_BUSINESS_COLUMN,
        y: Math.floor(at / MINI_KEYS_PER_ROW) * MINI_COLUMN,
        type: 'button',
        state: KeyLight.normal,
      })),
    ),
  ),
  true,
);

const MINI_FUNCTION_KEY = {
  type: 'button',
  state: KeyLight.normal,
  areaFixId: MINI_FN_AREA_ID,
  areaType: CommandCategory.custom,
};

/** The keys of the small console to which functions can be bound. */
export const MINI_FN_AREA: KeyArea = freeze(
  createFunctionArea(
    MINI_FN_AREA_ID,
    [820, 0, 320, 220],
    run(56, 8).map((key, at) => ({
      ...MINI_FUNCTION_KEY,
      key,
      x: (at % 4) * MINI_COLUMN,
      y: Math.floor(at / 4) * 100,
      pageIndex: 0,
      buttonText: `FN ${at + 1}`,
    })),
  ),
  true,
);

/** The fixed keys, each with the function that other keys can have as well. */
const MINI_FIXED_KEYS: [text: string, keyMode?: Key][] = [
  ['DEL||1', Key.del],
  ['LOAD\n→PGM||2'],
  ['PGM\nEDIT||3', Key.pgmEdit],
  ['MATCH PGM||4', Key.matchPGM],
  ['SAVE||5', Key.save],
  ['FTB||6', Key.ftb],
  ['FRZ||7', Key.frz],
  ['TEST||8'],
  ['SHIFT||9', Key.ctrl],
  ['LOCK PANEL||0', Key.lockpanel],
  ['LOCK\nT-BAR||CANCEL', Key.lockTbar],
  ['SWAP||ENTER', Key.swap],
];

/**
 * The keys of the small console whose functions are fixed. It has the number of the area above, and no layout holds it.
 * A text is the label, then the one that counts while numbers are entered.
 */
export const MINI_FIXED_KEY_AREA: KeyArea = freeze(
  createFunctionArea(
    MINI_FN_AREA_ID,
    [820, 240, 320, 400],
    [
      ...MINI_FIXED_KEYS.map(([text, keyMode], at) => ({
        ...MINI_FUNCTION_KEY,
        key: 69 + at,
        text,
        keyMode,
        x: (at % 4) * MINI_COLUMN,
        y: Math.floor(at / 4) * MINI_COLUMN,
      })),
      ...[Key.cut, Key.take].map((keyMode, at) => ({
        ...MINI_FUNCTION_KEY,
        key: 81 + at,
        text: Key[keyMode].toUpperCase(),
        keyMode,
        type: 'main',
        x: at * 2 * MINI_COLUMN,
        y: 280,
      })),
    ],
  ),
  true,
);

const MINI_LAYOUT: PanelLayout = freeze([...MINI_PANEL_AREAS, MINI_FN_AREA]);

export const SMALL_PANEL_MODELS: readonly (string | undefined)[] = [ConsoleType.orlan, ConsoleType.skelda];
export const LARGE_PANEL_MODELS: readonly (string | undefined)[] = [ConsoleType.orlanpro, ConsoleType.skeldapro];

/** Gives the panel of a model. A computer counts as a large one. */
export function getModelPanelLayout(consoleType: string): PanelLayout {
  if (consoleType === ConsoleType.orlanmini) return MINI_LAYOUT;
  return chooseVirtualDeskLayout(consoleType);
}

/** Gives the panel of the desk in use. A computer counts as a small one. */
export function getPanelLayout(consoleType?: string): PanelLayout {
  if (consoleType === ConsoleType.orlanmini) return MINI_LAYOUT;
  return LARGE_PANEL_MODELS.includes(consoleType) ? LARGE_PANEL_LAYOUT : SMALL_PANEL_LAYOUT;
}

/** Gives the panel for a page that shows the whole desk of a runtime. */
export const chooseVirtualDeskLayout = (runtime: string): PanelLayout =>
  SMALL_PANEL_MODELS.includes(runtime) ? SMALL_PANEL_LAYOUT : LARGE_PANEL_LAYOUT;

/** The last key of the small panel. The large one goes on with its function keys. */
const LAST_SMALL_KEY = 127;

/** Whether a desk whose keys have these numbers has the large panel. */
export const isLargePanel = (keys: readonly number[]): boolean =>
  keys.some((key) => key > LAST_SMALL_KEY && key < FIRST_BAR_KEY);

/** Whether these are all keys of a panel. The large one has all numbers of the small one. No report names the bars. */
export const isWholePanel = (keys: ReadonlySet<number>): boolean =>
  SMALL_PANEL_LAYOUT.every(({ children }) => children.every(({ key }) => key >= FIRST_BAR_KEY || keys.has(key)));

export interface AreaKeyList {
  screenId: ScreenNumber;
  keys: number[];
}

/** Lists the key numbers of each area, its bar included. */
export const layoutKeyLists = (layout: PanelLayout): AreaKeyList[] =>
  layout.map(({ screenId, children }) => ({ screenId, keys: children.map(({ key }) => key) }));

/** The key numbers of the large panel. They say nothing about the function keys of another model. */
export const SCREEN_AREA_KEY_POSITIONS: readonly AreaKeyList[] = layoutKeyLists(LARGE_PANEL_LAYOUT);

/** The place of an area in a list, or -1. */
export const findAreaIndex = (areas: readonly { areaFixId?: ScreenNumber }[], areaFixId: number): number =>
  areas.findIndex((area) => area.areaFixId === areaFixId);
