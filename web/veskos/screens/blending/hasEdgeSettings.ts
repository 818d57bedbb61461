import { supportsFusion } from '../../device/capabilities/fusionFeatures';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { hasFreeOutputs } from '../mosaic/findEditObstacle';

/** Whether there is anything to set at the edges of a screen's outputs. Bezels need no more than a second output. */
export const hasEdgeSettings = (screen: ScreenRecord): boolean =>
  !screen.isSuperScreen && (supportsFusion(screen) || (hasFreeOutputs(screen) && screen.mosaic.outputs.length > 1));
