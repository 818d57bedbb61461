// The heights and gaps of all rows of the source list, in pixels. They are fixed, so that a list knows where each row
// stands without having drawn it.
import { CardStyle, SourceDisplay } from '../model/records';

export interface RowHeights {
  group: number;
  mainSource: number;
  /** Of a source whose crops follow it. Otherwise it is as high as any other. */
  mainSourceWithCrops?: number;
  cropSource: number;
}

const GROUP_ROW = 32;

const ROW_HEIGHTS: Readonly<Record<CardStyle, Readonly<Record<SourceDisplay, RowHeights>>>> = {
  console: {
    list: { group: GROUP_ROW, mainSource: 80, cropSource: 80 },
    card: { group: GROUP_ROW, mainSource: 84, cropSource: 84 },
  },
  pc: {
    list: { group: 72, mainSource: 72, cropSource: 72 },
    card: { group: GROUP_ROW, mainSource: 172, mainSourceWithCrops: 164, cropSource: 136 },
  },
};

export const rowHeightsFor = (display = SourceDisplay.card, style = CardStyle.pc): RowHeights =>
  ROW_HEIGHTS[style][display];

/** The rows of the tree. Its group rows are low in every style. */
export const treeRowHeightsFor = (display?: SourceDisplay, style?: CardStyle): RowHeights => ({
  ...rowHeightsFor(display, style),
  group: GROUP_ROW,
});

/** Before a group, where no style is known. */
export const DEFAULT_GROUP_LEVEL_GAP = 4;

/** Before a group. */
export const groupLevelGapFor = (style = CardStyle.pc): number =>
  style === CardStyle.console ? 12 : DEFAULT_GROUP_LEVEL_GAP;

/** Between a group and its first source. */
export const groupToSourceGapFor = (_display?: SourceDisplay, _style?: CardStyle): number => 8;

/** Between two sources. */
export const listSourceGapFor = (display = SourceDisplay.card, _style?: CardStyle): number =>
  display === SourceDisplay.list ? 8 : 0;

/** How far a source stands in from its place in the tree. */
export function sourceRowInsetFor(style = CardStyle.pc, isOff = false): number {
  if (style === CardStyle.console) return 2;
  return isOff ? 0 : 12;
}

/** For each level of the tree. */
export const TREE_INDENT_PX = 16;
