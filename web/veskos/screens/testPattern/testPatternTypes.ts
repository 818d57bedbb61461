import { TestPatternType } from '../../foundation/enums/screen';
import type { ScreenTestPattern } from '../../foundation/types/screenOutput';
import type { ScreenRecord } from '../../foundation/types/screenRecord';

/** The patterns that lie over the screen as one picture, and tell each output where it is in it. */
export const WHOLE_SCREEN_TYPES: readonly TestPatternType[] = [TestPatternType.gridWithName, TestPatternType.circles];

/** The other patterns that keep the spacing of their grid when one of them replaces another. */
export const SHARED_GRID_TYPES: readonly TestPatternType[] = [TestPatternType.grid];
export const KEEP_GRID_TYPES = WHOLE_SCREEN_TYPES;

/** The patterns whose changes wait until the operator applies them, because the devices take long to draw these. */
export const DEFERRED_TYPES = WHOLE_SCREEN_TYPES;

const isWholeScreenPattern = ({ enable, type }: Pick<ScreenTestPattern, 'enable' | 'type'>) =>
  Boolean(enable) && WHOLE_SCREEN_TYPES.includes(type);

/**
 * Whether one of a screen's devices shows its part of a whole-screen pattern. Meanwhile no output of the screen may
 * change its place.
 */
export const isScreenTestPatternOn = ({ deviceList }: Pick<ScreenRecord, 'deviceList'>): boolean =>
  deviceList.some(({ screenInfo }) => isWholeScreenPattern(screenInfo.testPattern));
