import { chooseFiles } from '../../../api/files/chooseFiles';
import { formatMessage } from '../../../foundation/messages/lookup';
import { isWallLocked } from '../../../screens/led/wallObstacle';
import { readScreen } from '../../../screens/stores/screenStore';

/** The extension of files with coefficients, without its dot. */
export const COEFFICIENT_EXTENSION = 'json';

/**
 * Lets the operator choose a file with coefficients for a wall. Another console may lock the wall meanwhile, and then
 * the file is not used.
 */
export const chooseCoefficients = (
  guid: string,
  snList: readonly string[],
  use: (path?: string) => Promise<string | undefined>,
) =>
  chooseFiles({ titleId: 'led-fix-import-btn', snList, extensions: [COEFFICIENT_EXTENSION] }, async ([path]) => {
    const wall = readScreen(guid);
    return wall && isWallLocked(wall) ? formatMessage({ id: 'wall-locked' }) : use(path);
  });
