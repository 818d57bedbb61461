import type { RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import type { PresetGroup } from '../../../web/veskos/foundation/types/preset';
import type { StoredPreset } from './presetParams';

export interface PresetSections {
  /** With their layers. The short records of the list are worked out from these. */
  presetList: StoredPreset[];
  /** It makes the guids. The console never accepts a guid again that was once deleted or replaced. */
  savedPresetCount: number;
  /** Which preset was last put into which region of a screen. `currentRegion` follows from it. */
  shownPresets: { screenId: number; region: RegionFlag; guid: string }[];
}

export interface PresetServiceSections {
  presetGroups: PresetGroup[];
}
