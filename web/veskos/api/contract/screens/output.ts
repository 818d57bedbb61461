/*
 * Describes the requests that set what a screen puts out: timing, test pattern, image quality,
 * colour, 3D and genlock. Small builders produce the repeated parts, so that most bodies are lists
 * with one item per screen. Image quality and genlock are the exceptions, with a body that is a
 * single object without a `screenId`.
 */
import * as v from 'valibot';
import {
  ColorDepth,
  ColorGamut,
  ColorSpace,
  DynamicRangeMode,
  EyePriority,
  HdcpMode,
  ThreeDSourceFormat,
} from '../../../foundation/enums/colour';
import type { AssessFailType } from '../../../foundation/enums/screen';
import { EdidTimingStandard } from '../../../foundation/enums/timing';
import type { Genlock } from '../../../foundation/types/deviceSettings';
import type { ScreenImageQuality, ScreenTestPattern } from '../../../foundation/types/screenOutput';
import type { HdrSettings } from '../../../foundation/types/signalColour';
import { type ClientName, type EndpointTable, ofDevice, returns } from '../endpoint';
import { id, listOf, onOff, recordOf, rgb } from '../fields';
import { optional } from '../records/shape';

/**
 * In milliseconds, so 24 seconds. It holds for the entries made by `colorSetter`; `screen/hdr`
 * sets its own 8 seconds.
 */
const COLOR_TIMEOUT_MS = 24_000;

/**
 * Puts `screenId` in front of the given entries: `perScreen({ backgroundColor: rgb })` takes a
 * list of `{ screenId, backgroundColor }`. The `const` type parameter keeps the exact entry types
 * for callers.
 */
const perScreen = <const Entries extends v.ObjectEntries>(entries: Entries) => listOf({ screenId: id, ...entries });
/**
 * Wraps the choice in an object, so a colour depth travels as `{ colorDepth: { preset: … } }` and
 * not as a bare value.
 */
const preset = <const Members extends v.Enum>(members: Members) => v.object({ preset: v.enum(members) });
/**
 * Without a `client` the field is passed on as undefined; only the colour depth names one. With
 * empty entries, as for the HDR reset, each item is just a `screenId`.
 */
const colorSetter = <const Entries extends v.ObjectEntries>(entries: Entries, client?: ClientName) =>
  ofDevice({ client, timeoutMs: COLOR_TIMEOUT_MS, body: perScreen(entries), isInferred: true });

/**
 * Refuses 0 as well as negative numbers, which `minValue(0)` would let through. Fractions pass, so
 * a frame rate of 59.94 is valid.
 */
const positive = v.pipe(v.number(), v.gtValue(0));

/**
 * Exported because the assessment of a timing takes the same object, there beside a `guid` instead
 * of a `screenId`.
 */
export const thumbTiming = v.object({
  width: positive,
  height: positive,
  frame: positive,
  interlaced: v.optional(onOff),
  standardType: v.optional(v.enum(EdidTimingStandard)),
});

export const SCREEN_OUTPUT_ENDPOINTS = {
  /** Sets the timing of outputs. Code 0 is not yet success: the reply lists those that kept their timing. */
  'PUT screen/thumb-timing': ofDevice({
    timeoutMs: 15_000,
    body: perScreen({ thumbTiming }),
    reply: returns<{ failType: AssessFailType; interfaceId?: number }[]>([{ failType: 0, interfaceId: optional(0) }]),
  }),
  'PUT screen/test-pattern': ofDevice({
    timeoutMs: 60_000,
    body: perScreen({ testPattern: recordOf<Partial<ScreenTestPattern>>() }),
  }),
  /** Changes the screen that the header `guid` names. */
  'PUT screen/image-quality': ofDevice({ body: recordOf<Partial<ScreenImageQuality>>() }),

  'PUT screen/color-depth': colorSetter({ colorDepth: preset(ColorDepth) }, 'sharedApiClient'),
  'PUT screen/color-space': colorSetter({ colorSpace: preset(ColorSpace) }),
  'PUT screen/color-gamut': colorSetter({ colorGamut: preset(ColorGamut) }),
  'PUT screen/color-dynamic-range': colorSetter({ colorDynamicRange: preset(DynamicRangeMode) }),
  'PUT screen/reset/hdr': colorSetter({}),
  'PUT screen/hdr': ofDevice({
    timeoutMs: 8000,
    body: perScreen({ hdr: recordOf<Partial<HdrSettings>>() }),
    isInferred: true,
  }),
  'PUT screen/hdcp': ofDevice({
    body: perScreen({
      hdcp: v.object({ enable: onOff, preset: v.enum(HdcpMode), actual: v.optional(v.number()) }),
      connectorType: v.optional(v.number()),
    }),
  }),

  'PUT screen/three-d': ofDevice({
    body: perScreen({
      threeDEnable: v.optional(onOff),
      emitterDelay: v.optional(v.number()),
      eyePriority: v.optional(v.enum(EyePriority)),
      rightEyeOffset: v.optional(v.number()),
      sourceFormat: v.optional(v.enum(ThreeDSourceFormat)),
      thirdEmitterEnable: v.optional(onOff),
    }),
    isInferred: 'path',
  }),
  'PUT screen/background-color': ofDevice({ body: perScreen({ backgroundColor: rgb }) }),
  'PUT screen/interface-location': ofDevice({ body: perScreen({ enable: onOff }), isInferred: true }),
  'PUT screen/genlock': ofDevice({
    timeoutMs: 11_000,
    body: v.object({ genlock: recordOf<Partial<Genlock>>() }),
    isInferred: true,
  }),
} satisfies EndpointTable;
