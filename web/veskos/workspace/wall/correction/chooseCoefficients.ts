import { chooseFiles } from '../../../api/files/chooseFiles';
import { findLock } from './correctionActions';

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
  chooseFiles(
    { titleId: 'led-fix-import-btn', snList, extensions: [COEFFICIENT_EXTENSION] },
    async ([path]) => findLock(guid) ?? use(path),
  );
