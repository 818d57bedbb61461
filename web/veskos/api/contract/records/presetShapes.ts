import type { LayerTypeBit, RegionFlag } from '../../../foundation/enums/deviceData';
import type { RegionUsage } from '../../../foundation/enums/keyArea';
import type { PresetLoadType, SceneDisplayType, SwitchEffectType } from '../../../foundation/enums/presets';
import type { OnOff, ScreenType } from '../../../foundation/enums/screen';
import type { LayerRecord } from '../../../foundation/types/layer';
import { RECTANGLE } from './commonShapes';
import { LAYER } from './layerShapes';
import { ANYTHING, anything, ID, KEY_TEXT, optional, type Shape, shapeOf } from './shape';

const HEAD = {
  /** The id of this device's part of the preset. It changes when the preset is saved anew. */
  guid: KEY_TEXT,
  /** The preset's number, which is the same on every device of the preset. */
  serial: ID,
  /** The device's own number for the preset. Requests use the serial instead. */
  presetId: optional(0),
  /** The same number, as other devices call it. */
  id: optional(0),
  name: '',
  type: 0 as SceneDisplayType,
  /**
   * Whether the preset is absolute or relative. An absolute one replaces all layers of its screens, a relative one only
   * those that it contains.
   */
  loadType: 0 as PresetLoadType,
  /** The region from which the preset was saved. */
  sourceRegion: 0 as RegionFlag,
  /** The regions that show the preset now. */
  currentRegion: 0 as RegionUsage,
  switchEffect: {
    type: 0 as SwitchEffectType,
    /** The duration in milliseconds. */
    time: 0,
  },
};

export const PRESET_SCREEN = shapeOf({
  guid: KEY_TEXT,
  name: '',
  type: 0 as ScreenType,
  /** Whether the screen still exists. */
  exist: 0 as OnOff,
  screenIdObj: { id: 0, type: 0 as ScreenType },
  window: RECTANGLE,
  /** The layers by type, and then by serial. */
  layers: [
    {
      serial: 0,
      type: 0 as LayerTypeBit,
      window: RECTANGLE,
      enable: 0 as OnOff,
      osd: anything<{ type: number; id: number } | undefined>(),
    },
  ],
});

/** The part of a preset that one device has. */
export const PRESET = shapeOf({ ...HEAD, effectType: anything<number | undefined>(), screens: [PRESET_SCREEN] });

/** A new preset in a report. A device may send only its id, which must not pass for a preset without screens. */
export const CREATED_PRESET = shapeOf({ ...HEAD, effectType: ANYTHING, screens: optional([PRESET_SCREEN]) });

/** The part of a preset that one device has, with its whole layers. */
export const PRESET_DETAIL = shapeOf({
  ...HEAD,
  screens: [{ screenId: ID, screenName: '', window: RECTANGLE }],
  layers: [LAYER as Shape<LayerRecord>],
  /** The values that the preset contains, as the device's description names them. Missing if it contains all. */
  params: anything<unknown[] | undefined>(),
});
