import type { PresetDetail, PresetRecord, PresetScreen } from '../../../foundation/types/preset';
import { RECTANGLE } from './commonShapes';
import { LAYER } from './layerShapes';
import { ANYTHING, ID, KEY_TEXT, optional, shapeOf } from './shape';

const HEAD = {
  guid: KEY_TEXT,
  serial: ID,
  presetId: optional<number>(0),
  id: optional<number>(0),
  name: '',
  type: 0,
  loadType: 0,
  sourceRegion: 0,
  currentRegion: 0,
  switchEffect: { type: 0, time: 0 },
};

const SCREENS = shapeOf<PresetScreen[]>([
  {
    guid: KEY_TEXT,
    name: '',
    type: 0,
    exist: 0,
    screenIdObj: { id: 0, type: 0 },
    window: RECTANGLE,
    layers: [{ serial: 0, type: 0, window: RECTANGLE, enable: 0, osd: ANYTHING }],
  },
]);

/** One device's share of a preset. */
export const PRESET = shapeOf<PresetRecord>({ ...HEAD, effectType: ANYTHING, screens: SCREENS });

/** A new preset in a report. A device may send only its id, which must not pass for a preset without screens. */
export const CREATED_PRESET = shapeOf<Omit<PresetRecord, 'screens'> & { screens?: PresetScreen[] }>({
  ...HEAD,
  effectType: ANYTHING,
  screens: optional(SCREENS),
});

export const PRESET_DETAIL = shapeOf<PresetDetail>({
  ...HEAD,
  screens: [{ screenId: ID, screenName: '', window: RECTANGLE }],
  layers: [LAYER],
  params: ANYTHING,
});
