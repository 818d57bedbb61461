import { stopAll } from '../foundation/utils/stopAll';
import { followPresetDetails } from './list/followPresetDetails';
import { followOwnSaves } from './list/notePreset';
import { followPresets } from './list/presets';
import { followLoadReports } from './load/followLoadReports';

/** Keeps the list of presets true and follows every load, whichever page is shown. Gives the function that ends it. */
export const startPresets = () =>
  stopAll(followOwnSaves(), followPresets(), followPresetDetails(), followLoadReports());
