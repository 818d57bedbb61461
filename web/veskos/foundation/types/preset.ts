import type { Rectangle } from '../../../common/geometry/shapes';
import type { LayerTypeBit, RegionFlag } from '../enums/deviceData';
import type { RegionUsage } from '../enums/keyArea';
import type { PresetLoadType, SceneDisplayType, SwitchEffectType } from '../enums/presets';
import type { OnOff, ScreenType } from '../enums/screen';
import type { LayerRecord } from './layer';

export interface SwitchEffect {
  type: SwitchEffectType;
  /** In milliseconds. */
  time: number;
}

export interface PresetScreen {
  guid: string;
  name: string;
  type: ScreenType;
  /** Off when the screen has been deleted since. */
  exist: OnOff;
  screenIdObj: { id: number; type: ScreenType };
  window: Rectangle;
  /** By type, then by serial. */
  layers: {
    serial: number;
    type: LayerTypeBit;
    window: Rectangle;
    enable: OnOff;
    osd?: { type: number; id: number };
  }[];
}

interface PresetHead {
  /** Of this device's share only. A preset that is saved anew gets another one. */
  guid: string;
  /** The same on every device of the preset. */
  serial: number;
  /** The device's own number for it. Requests take the serial in its place. */
  presetId?: number;
  /** The same number, as other devices call it. */
  id?: number;
  name: string;
  type: SceneDisplayType;
  /** An absolute preset replaces all layers of its screens, a relative one only those that it holds. */
  loadType: PresetLoadType;
  /** Where it was saved from. */
  sourceRegion: RegionFlag;
  /** Where it is shown now. */
  currentRegion: RegionUsage;
  switchEffect: SwitchEffect;
}

/** One device's share of a preset. */
export interface PresetRecord extends PresetHead {
  effectType?: number;
  screens: PresetScreen[];
}

/** The same with its whole layers. */
export interface PresetDetail extends PresetHead {
  screens: { screenId: number; screenName: string; window: Rectangle }[];
  layers: LayerRecord[];
  /** The values of all that it holds, as in the tree of the device's description. Nothing stands for everything. */
  params?: unknown[];
}

export interface PresetGroup {
  groupId: number;
  name: string;
  /** Their guids. */
  presets: string[];
}
