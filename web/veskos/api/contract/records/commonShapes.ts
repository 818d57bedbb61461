// Parts that several records of a device have in common.
import type { Rectangle } from '../../../../common/geometry/shapes';
import type { CutoutSettings, KeyColour } from '../../../foundation/types/inputPicture';
import type { EotfSettings, HdrSettings, PresetAndActual } from '../../../foundation/types/signalColour';
import type { ThumbTiming, Timing } from '../../../foundation/types/timing';
import { optional, shapeOf } from './shape';

export const RECTANGLE = shapeOf<Rectangle>({ x: 0, y: 0, width: 0, height: 0 });
export const RGB = shapeOf<KeyColour>({ R: 0, G: 0, B: 0 });
/** What a device finds under the cursor. Of black it may say nothing. */
export const PICKED_COLOUR = shapeOf<{ cursor: { color: KeyColour } }>({ cursor: { color: RGB } });
export const CHANNEL_LEVELS = shapeOf<KeyColour & { coefficient: number }>({ R: 0, G: 0, B: 0, coefficient: 0 });
export const CONNECTOR_PLACE = shapeOf<{ slotId: number; connectorId: number }>({ slotId: 0, connectorId: 0 });
export const PRESET_AND_ACTUAL = shapeOf<PresetAndActual<number>>({ preset: 0, actual: 0 });

export const THUMB_TIMING = shapeOf<ThumbTiming>({
  width: 0,
  height: 0,
  frame: 0,
  interlaced: 0,
  standardType: 0,
  hBlank: optional<number>(0),
});

const AXIS = { addTime: 0, frontPorch: 0, sync: 0, syncPolarity: 0, totalTime: 0 };

export const TIMING = shapeOf<Timing>({
  refresh: 0,
  interlaced: 0,
  standardType: 0,
  horizontal: AXIS,
  vertical: AXIS,
  hBlank: optional<number>(0),
});

export const HDR = shapeOf<HdrSettings>({
  hdr10: { toneMapping: 0, peakLuminance: 0, envLuminance: optional<number>(0), maxcll: { presetMaxcll: 0 } },
  hlg: { peakLuminance: 0, envLuminance: optional<number>(0) },
  sdr: { gamma: 0 },
  eotf: optional<EotfSettings>({
    shadowCompensation: 0,
    ambientLightCompensation: 0,
    clipLevel: 0,
    peakLumOverrideEnable: 0,
    peakLuminance: 0,
  }),
});

const PICKED = { pos: { x: 0, y: 0 }, color: RGB };
/** The place in a picture whose colour is keyed out. */
export const CURSOR = shapeOf<CutoutSettings['cursor']>({ ...PICKED, enable: 0 });

export const CUTOUT = shapeOf<CutoutSettings>({
  enable: 0,
  type: 0,
  cursor: CURSOR,
  intelligence: { ...PICKED, enable: 0, mattingStrength: 0, gainAdjust: 0 },
  brightness: { threshold: 0, gain: 0, foregroundColor: { R: 0, G: 0, B: 0, enable: 0 } },
  hue: {
    ...PICKED,
    hueRamp: 0,
    hueClip: 0,
    saturationClip: 0,
    saturationGain: 0,
    spill: 0,
    shadow: 0,
    highLigh: 0,
  },
});
