/*
 * Derives the preset types from the shapes of the API contract, so they follow a changed shape.
 * The group alone is written by hand.
 */
import type { PRESET, PRESET_DETAIL, PRESET_SCREEN } from '../../api/contract/records/presetShapes';
import type { Of } from '../../api/contract/records/shape';

export type SwitchEffect = PresetRecord['switchEffect'];
export type PresetScreen = Of<typeof PRESET_SCREEN>;
export type PresetRecord = Of<typeof PRESET>;
export type PresetDetail = Of<typeof PRESET_DETAIL>;

export interface PresetGroup {
  groupId: number;
  name: string;
  /** The guids of the presets. */
  presets: string[];
}
