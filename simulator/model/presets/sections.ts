import type { RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import type { PresetDetail, PresetGroup } from '../../../web/veskos/foundation/types/preset';

export interface PresetSections {
  /** With their layers. The short records of the list are worked out from these. */
  presetList: PresetDetail[];
  /** It makes the guids. The console never accepts a guid again that was once deleted or replaced. */
  savedPresetCount: number;
  /** Which preset was last put into which region of a screen. `currentRegion` follows from it. */
  shownPresets: { screenId: number; region: RegionFlag; guid: string }[];
  presetGroups: PresetGroup[];
}
