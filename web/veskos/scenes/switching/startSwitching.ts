import { stopAll } from '../../foundation/utils/stopAll';
import { followOverdueEdits } from './followOverdueEdits';
import { followTakes } from './followTakes';
import { followOthersHolds } from './holdScreens';
import { followOthersLoads } from './leftBehind';
import { followSwitchingFacts } from './switchingFacts';
import { followTBarState } from './tbarState';

/** Follows cuts, takes and the T-bar, whichever page is shown. Gives the function that ends it. */
export const startSwitching = () =>
  stopAll(
    followTakes(),
    followTBarState(),
    followSwitchingFacts(),
    followOverdueEdits(),
    followOthersHolds(),
    followOthersLoads(),
  );
