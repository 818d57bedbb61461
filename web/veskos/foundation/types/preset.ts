import type { Rectangle } from '../../../common/geometry/shapes';
import type { LayerTypeBit, RegionFlag } from '../enums/deviceData';
import type { RegionUsage } from '../enums/keyArea';
import type { PresetLoadType, SceneDisplayType, SwitchEffectType } from '../enums/presets';
import type { OnOff, ScreenType } from '../enums/screen';
import type { LayerRecord } from './layer';

export interface SwitchEffect {
  type: SwitchEffectType;
  /** The duration in milliseconds. */
  time: number;
}

export interface PresetScreen {
  guid: string;
  name: string;
  type: ScreenType;
  /** Whether the screen still exists. */
  exist: OnOff;
  screenIdObj: { id: number; type: ScreenType };
  window: Rectangle;
  /** The layers by type, and then by serial. */
  layers: {
    serial: number;
    type: LayerTypeBit;
    window: Rectangle;
    enable: OnOff;
    osd?: { type: number; id: number };
  }[];
}

interface PresetHead {
  /** The id of this device's part of the preset. It changes when the preset is saved anew. */
  guid: string;
  /** The preset's number, which is the same on every device of the preset. */
  serial: number;
  /** The device's own number for the preset. Requests use the serial instead. */
  presetId?: number;
  /** The same number, as other devices call it. */
  id?: number;
  name: string;
  type: SceneDisplayType;
  /**
   * Whether the preset is absolute or relative. An absolute one replaces all layers of its screens, a relative one only
   * those that it contains.
   */
  loadType: PresetLoadType;
  /** The region from which the preset was saved. */
  sourceRegion: RegionFlag;
  /** The regions that show the preset now. */
  currentRegion: RegionUsage;
  switchEffect: SwitchEffect;
}

/** The part of a preset that one device has. */
export interface PresetRecord extends PresetHead {
  effectType?: number;
  screens: PresetScreen[];
}

/** The part of a preset that one device has, with its whole layers. */
export interface PresetDetail extends PresetHead {
  screens: { screenId: number; screenName: string; window: Rectangle }[];
  layers: LayerRecord[];
  /** The values that the preset contains, as the device's description names them. Missing if it contains all. */
  params?: unknown[];
}

export interface PresetGroup {
  groupId: number;
  name: string;
  /** The guids of the presets. */
  presets: string[];
}
