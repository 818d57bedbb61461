import { atEnd } from '../../api/stores/owners';

/**
 * Drops what this console keeps of a device's wall once all that the device holds is replaced. The next wall may have the
 * same guid and cabinets. This works while no wall is open, so the code for it is fetched only then.
 */
export const dropReplacedWalls = () =>
  atEnd('contents', async (sn) => {
    void (await import('./correction/correctionActions')).forgetCorrections(sn);
    void (await import('./edit/emptyPlaces')).removePlacesOf(sn);
  });
