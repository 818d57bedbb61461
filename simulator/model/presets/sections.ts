import type { RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import type { PresetGroup } from '../../../web/veskos/foundation/types/preset';
import type { StoredPreset } from './presetParams';

export interface PresetSections {
  /** The presets with their layers. The short records of the list are worked out from these. */
  presetList: StoredPreset[];
  /** The number of presets ever saved, which makes their guids unique. The console never takes a deleted guid again. */
  savedPresetCount: number;
  /** Which preset was last put into which region of a screen. `currentRegion` follows from it. */
  shownPresets: { screenId: number; region: RegionFlag; guid: string }[];
}

export interface PresetServiceSections {
  presetGroups: PresetGroup[];
}
