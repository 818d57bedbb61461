// The heights and gaps of all rows of the source list, in pixels. They are fixed, so that a list knows where each row
// stands without having drawn it.
import { CardStyle, SourceDisplay } from '../model/records';

export interface RowHeights {
  group: number;
  mainSource: number;
  /** The height of a source whose crops follow it. Without this number it is as high as any other. */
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

/** The heights of the tree's rows. Those of groups are low in every style. */
export const treeRowHeightsFor = (display?: SourceDisplay, style?: CardStyle): RowHeights => ({
  ...rowHeightsFor(display, style),
  group: GROUP_ROW,
});

/** The gap before a group where no style is known. */
export const DEFAULT_GROUP_LEVEL_GAP = 4;

/** The gap before a group. */
export const groupLevelGapFor = (style = CardStyle.pc): number =>
  style === CardStyle.console ? 12 : DEFAULT_GROUP_LEVEL_GAP;

/** The gap between a group and its first source. */
export const groupToSourceGapFor = (_display?: SourceDisplay, _style?: CardStyle): number => 8;

/** The gap between two sources. */
export const listSourceGapFor = (display = SourceDisplay.card, _style?: CardStyle): number =>
  display === SourceDisplay.list ? 8 : 0;

/** How far a source stands in from its place in the tree. */
export function sourceRowInsetFor(style = CardStyle.pc, isOff = false): number {
  if (style === CardStyle.console) return 2;
  return isOff ? 0 : 12;
}

/** How far each level of the tree stands in. */
export const TREE_INDENT_PX = 16;
