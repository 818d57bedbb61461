// Parts that several records of a device have in common.
import type { Rectangle } from '../../../../common/geometry/shapes';
import type { CutoutType } from '../../../foundation/enums/layer';
import type { OnOff } from '../../../foundation/enums/screen';
import type { EdidTimingStandard, InterlaceMode } from '../../../foundation/enums/timing';
import type { PresetAndActual } from '../../../foundation/types/signalColour';
import { optional, type Shape, shapeOf } from './shape';

export const RECTANGLE: Shape<Rectangle> = shapeOf({ x: 0, y: 0, width: 0, height: 0 });
export const RGB = shapeOf({ R: 0, G: 0, B: 0 });
/** What a device finds under the cursor. Of black it may say nothing. */
export const PICKED_COLOUR = shapeOf({ cursor: { color: RGB } });
/** The levels of the colour channels. `coefficient` acts on all three. */
export const CHANNEL_LEVELS = shapeOf({ R: 0, G: 0, B: 0, coefficient: 0 });
export const CONNECTOR_PLACE = shapeOf({ slotId: 0, connectorId: 0 });

const PRESET_AND_ACTUAL = shapeOf({ preset: 0, actual: 0 });
export const presetAndActual = <Value extends number>() => PRESET_AND_ACTUAL as Shape<PresetAndActual<Value>>;

/** The short form of a timing. An input without a signal has a size and rate of 0. */
export const THUMB_TIMING = shapeOf({
  width: 0,
  height: 0,
  /** The frame rate in hertz, with decimals. Only the lists of rates count in hundredths. */
  frame: 0,
  interlaced: 0 as InterlaceMode,
  standardType: 0 as EdidTimingStandard,
  hBlank: optional(0),
});

/** The lengths of a timing, in pixels along a line or in lines down a frame. */
const AXIS = {
  /** The length of the visible part. */
  addTime: 0,
  frontPorch: 0,
  sync: 0,
  /** The polarity of the sync pulse: 1 is positive, 0 negative. */
  syncPolarity: 0,
  totalTime: 0,
};

export const TIMING = shapeOf({
  /** The frame rate in hertz, with decimals. */
  refresh: 0,
  interlaced: 0 as InterlaceMode,
  standardType: 0 as EdidTimingStandard,
  horizontal: AXIS,
  vertical: AXIS,
  hBlank: optional(0),
});

export const HDR = shapeOf({
  hdr10: { toneMapping: 0 as OnOff, peakLuminance: 0, envLuminance: optional(0), maxcll: { presetMaxcll: 0 } },
  hlg: { peakLuminance: 0, envLuminance: optional(0) },
  sdr: { gamma: 0 },
  /** How an LED wall turns the levels of a picture into light. Only devices that send to a wall have this. */
  eotf: optional({
    shadowCompensation: 0,
    ambientLightCompensation: 0,
    clipLevel: 0,
    /** Whether the next value replaces the brightness that the wall itself reports. */
    peakLumOverrideEnable: 0 as OnOff,
    /** The greatest brightness in nits. */
    peakLuminance: 0,
  }),
});

const PICKED = { pos: { x: 0, y: 0 }, color: RGB };
/** The place in a picture whose colour is keyed out. */
export const CURSOR = shapeOf({ ...PICKED, enable: 0 as OnOff });

/** The keying of an input or a layer. `type` says which of the three groups is in force. */
export const CUTOUT = shapeOf({
  enable: 0 as OnOff,
  type: 0 as CutoutType,
  /** The last picked point. `enable` is on while the operator picks. */
  cursor: CURSOR,
  intelligence: { ...PICKED, enable: 0 as OnOff, mattingStrength: 0, gainAdjust: 0 },
  brightness: { threshold: 0, gain: 0, foregroundColor: { R: 0, G: 0, B: 0, enable: 0 as OnOff } },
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
