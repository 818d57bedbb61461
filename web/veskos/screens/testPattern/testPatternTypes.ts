import { TestPatternType } from '../../foundation/enums/screen';
import type { ScreenTestPattern } from '../../foundation/types/screenOutput';
import type { ScreenRecord } from '../../foundation/types/screenRecord';

/** These lie over the screen as one picture, and tell each output where it is in it. */
export const WHOLE_SCREEN_TYPES: readonly TestPatternType[] = [TestPatternType.gridWithName, TestPatternType.circles];

/** Between two of these the spacing of the grid is carried over. */
export const SHARED_GRID_TYPES: readonly TestPatternType[] = [TestPatternType.grid];
export const KEEP_GRID_TYPES = WHOLE_SCREEN_TYPES;

/** The devices take long to draw them, so their changes wait until the operator applies them. */
export const DEFERRED_TYPES = WHOLE_SCREEN_TYPES;

const isWholeScreenPattern = ({ enable, type }: Pick<ScreenTestPattern, 'enable' | 'type'>) =>
  Boolean(enable) && WHOLE_SCREEN_TYPES.includes(type);

/** While one device shows its part of a whole-screen pattern, no output of the screen may change its place. */
export const isScreenTestPatternOn = ({ deviceList }: Pick<ScreenRecord, 'deviceList'>): boolean =>
  deviceList.some(({ screenInfo }) => isWholeScreenPattern(screenInfo.testPattern));
