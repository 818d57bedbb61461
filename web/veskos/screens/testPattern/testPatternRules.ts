// The consequences of a change to a test pattern. The spacing of a grid is stored in the same fields whether it is
// counted in levels or in pixels, and the type of the pattern decides which it is.
import { OnOff, TestPatternGridKind, type TestPatternType } from '../../foundation/enums/screen';
import type { ScreenTestPattern } from '../../foundation/types/screenOutput';
import { getTestPatternParams, hasParam, type TestPatternParams } from './testPatternParams';
import { KEEP_GRID_TYPES, SHARED_GRID_TYPES } from './testPatternTypes';

export const MAX_GRID_LINE_WIDTH = 64;
const GRID_RESET_THRESHOLD = 100;
export const DEFAULT_TEST_PATTERN_SPACING = 64;
const DEFAULT_GRID_LEVEL = 5;
export const MAX_GRID_LEVEL = 10;

const TEST_PATTERN_DEFAULTS = {
  bright: 4,
  speed: 1,
  gridLineWidth: 1,
  position: 3,
  screenBorder: OnOff.off,
  interfaceBorder: OnOff.off,
} satisfies Partial<ScreenTestPattern>;

/**
 * Gives the spacing that a grid begins with. The newer devices count that of a plain grid in levels, the older ones in
 * pixels.
 */
export const getDefaultGrid = (type: TestPatternType, countsLevels: boolean): number =>
  countsLevels && !hasSpacing(getTestPatternParams(type)) ? DEFAULT_GRID_LEVEL : DEFAULT_TEST_PATTERN_SPACING;

/** Gives the level of a grid. What an older console has stored may be pixels, which say nothing about levels. */
export const toGridLevel = (grid: number): number => (grid >= 0 && grid <= MAX_GRID_LEVEL ? grid : DEFAULT_GRID_LEVEL);

/** Whether the pattern has a spacing in pixels for each direction. */
export const hasSpacing = (params: TestPatternParams) =>
  hasParam(params, 'horizontalSpace') || hasParam(params, 'verticalSpace');

export const getGridKind = (params: TestPatternParams): TestPatternGridKind =>
  !params.grid?.isSupport && hasSpacing(params) ? TestPatternGridKind.gridPx : TestPatternGridKind.gridGear;

/** Gives the widest line of a grid. The lines must leave some of the picture free. */
export function getGridLineWidthMax(
  { grid, verticalGrid }: Pick<ScreenTestPattern, 'grid' | 'verticalGrid'>,
  params: TestPatternParams,
  fallback: number,
): number {
  const spacings = [
    ...(hasParam(params, 'horizontalSpace') ? [grid] : []),
    ...(hasParam(params, 'verticalSpace') ? [verticalGrid] : []),
  ].filter((spacing) => spacing > 0);
  return Math.min(MAX_GRID_LINE_WIDTH, ...(spacings.length > 0 ? spacings : [fallback]));
}

/** Gives the widest line that the grid of this pattern leaves room for. */
export function getLineRoom(pattern: ScreenTestPattern, countsLevels: boolean): number {
  const params = getTestPatternParams(pattern.type);
  const room = getGridLineWidthMax(pattern, params, getDefaultGrid(pattern.type, countsLevels));
  return hasSpacing(params) ? room : Math.min(room, pattern.grid || MAX_GRID_LINE_WIDTH);
}

/** Whether the spacing of the grid is carried over to a pattern of another type. */
export function keepsGrid(old: Pick<ScreenTestPattern, 'type' | 'grid'>, type: TestPatternType): boolean {
  const isAmong = (types: readonly TestPatternType[]) => types.includes(type) && types.includes(old.type);
  return isAmong(SHARED_GRID_TYPES) || (isAmong(KEEP_GRID_TYPES) && old.grid <= GRID_RESET_THRESHOLD);
}

/** A pattern of another type starts from the defaults of that type. */
function withTypeDefaults(old: ScreenTestPattern, next: ScreenTestPattern, countsLevels: boolean): ScreenTestPattern {
  const { type, enable } = next;
  const spacing = getDefaultGrid(type, countsLevels);
  const grids = keepsGrid(old, type) ? old : { grid: spacing, verticalGrid: spacing };
  return {
    type,
    enable,
    ...TEST_PATTERN_DEFAULTS,
    grid: grids.grid,
    verticalGrid: grids.verticalGrid,
    gridType: getGridKind(getTestPatternParams(type)),
  };
}

/** Completes what the operator has changed. While the type stays, so does the spacing. */
export function settleTestPattern(
  old: ScreenTestPattern,
  next: ScreenTestPattern,
  countsLevels: boolean,
): ScreenTestPattern {
  if (next.type !== old.type) return withTypeDefaults(old, next, countsLevels);
  const params = getTestPatternParams(next.type);
  const pattern = { ...next, grid: countsLevels && !hasSpacing(params) ? toGridLevel(next.grid) : next.grid };
  const gridLineWidth = Math.min(pattern.gridLineWidth || 1, getLineRoom(pattern, countsLevels));
  return { ...pattern, gridLineWidth, gridType: getGridKind(params) };
}
