import * as v from 'valibot';
import type { TimingCheckState } from '../../../foundation/enums/timing';
import type { HdrSettings } from '../../../foundation/types/signalColour';
import type { BandwidthEstimate, Timing } from '../../../foundation/types/timing';
import { type EndpointTable, ofDevice, ofServiceViaDevice, returns } from '../endpoint';
import { id, integer, listOf, onOff, recordOf } from '../fields';
import { TIMING } from '../records/commonShapes';
import { anything, ID, KEY_TEXT, type Of, optional, required, shapeOf } from '../records/shape';

const amount = v.pipe(v.number(), v.minValue(0));
const axis = v.object({ addTime: amount, frontPorch: amount, sync: amount, syncPolarity: id, totalTime: amount });
const scan = { interlaced: v.optional(id), standardType: v.optional(id), hBlank: v.optional(v.number()) };
const timing = v.object({ refresh: amount, horizontal: axis, vertical: axis, ...scan });

export const thumbTiming = v.object({
  width: amount,
  height: amount,
  frame: amount,
  ...scan,
  timingSelect: v.optional(id),
});

/** The interface that is checked. Without colours in the request, its present ones are used. */
const checked = { interfaceId: id, colorSpace: v.optional(id), colorDepth: v.optional(id) };
/** A timing check names the changed field by its `TimingField`, a thumb-timing check by its name in the form. */
const timingCheck = { ...checked, tagName: id, timing };
const thumbTimingCheck = { ...checked, tagName: v.string(), thumbTiming };

/**
 * The result of a timing check for one interface and one changed field. No limit is 0, so what a device does not limit has
 * none.
 */
export const ESTIMATE = shapeOf({
  interfaceId: ID,
  tagName: anything<number | string>(),
  state: 0 as TimingCheckState,
  currentBandwidth: 0,
  maxBandwidth: Number.POSITIVE_INFINITY,
  /** The least allowed value of the changed field. */
  tagValueMin: 0,
  tagValueMax: Number.POSITIVE_INFINITY,
  /** The allowed frame rates, in hertz times `scale`. */
  frame: { scale: 0, max: 0, value: [0] },
});

/** An entry without a serial number is about the device of the headers. */
const ofAnyDevice = { sn: v.optional(v.string()) };
const estimatesByDevice = returns<{ sn: string; estimateThumbTimingResponse: BandwidthEstimate[] }[]>([
  { sn: KEY_TEXT, estimateThumbTimingResponse: [ESTIMATE] },
]);

const choice = v.object({ preset: id });

const hdrValues = listOf({
  interfaceId: id,
  hdr: v.optional(recordOf<Partial<HdrSettings>>()),
  dynamicRange: v.optional(id),
  pqMode: v.optional(onOff),
  maxCllOverWrite: v.optional(onOff),
  maxCll: v.optional(amount),
});

const DEPTHS = shapeOf({
  /** The same list under another name. Some devices use one name, and others the other. */
  tagValueEnum: optional([0]),
  tagValueEnums: optional([0]),
  tagValueMin: 0,
  tagValueMax: 0,
});

export const INTERFACE_TIMING_ENDPOINTS = {
  'POST interface/timing-check': ofDevice({
    timeoutMs: 15_000,
    body: listOf(timingCheck),
    reply: returns<BandwidthEstimate[]>([ESTIMATE]),
  }),
  'POST interface/thumbtiming-check': ofDevice({
    body: listOf(thumbTimingCheck),
    reply: returns<BandwidthEstimate[]>([ESTIMATE]),
  }),
  'POST vexhub/interface/timing-check': ofServiceViaDevice({
    timeoutMs: 15_000,
    body: listOf({ ...timingCheck, ...ofAnyDevice }),
    reply: estimatesByDevice,
  }),
  'POST vexhub/interface/thumbtiming-check': ofServiceViaDevice({
    body: listOf({ ...thumbTimingCheck, ...ofAnyDevice }),
    reply: estimatesByDevice,
  }),
  /** Asks which colour depths remain when this `TimingField` takes this value. */
  'POST interface/depth-rectify': ofDevice({
    body: listOf({ interfaceId: id, tagName: id, value: integer }),
    reply: returns<Of<typeof DEPTHS>[]>([DEPTHS]),
  }),
  'POST interface/thumbtiming-2-timing': ofDevice({
    body: listOf({ interfaceId: id, thumbTiming }),
    reply: returns<{ interfaceId: number; timing: Timing }[]>([{ interfaceId: ID, timing: required(TIMING) }]),
    isInferred: true,
  }),
  'PUT interface/preset-timing': ofDevice({
    timeoutMs: 10_000,
    body: listOf({ interfaceId: id, presetTiming: timing }),
    isInferred: true,
  }),
  'PUT interface/preset-thumb-timing': ofDevice({
    timeoutMs: 10_000,
    body: listOf({ interfaceId: id, presetThumbTiming: thumbTiming }),
    isInferred: true,
  }),

  'PUT interface/color-space': ofDevice({
    client: 'sharedApiClient',
    timeoutMs: 5000,
    body: listOf({ interfaceId: id, colorSpace: choice }),
  }),
  'PUT interface/color-depth': ofDevice({
    client: 'sharedApiClient',
    timeoutMs: 5000,
    body: listOf({ interfaceId: id, colorDepth: choice }),
  }),
  'PUT interface/color-gamut': ofDevice({
    client: 'sharedApiClient',
    timeoutMs: 5000,
    body: listOf({ interfaceId: id, colorGamut: choice }),
  }),
  'PUT interface/color-range': ofDevice({ timeoutMs: 24_000, body: listOf({ interfaceId: id, colorRange: choice }) }),
  'PUT interface/color-dynamic-range': ofDevice({
    timeoutMs: 25_000,
    body: listOf({ interfaceId: id, colorDynamicRange: choice }),
  }),

  /**
   * Sets the dynamic range. The colour section sends a list with the whole `hdr` record, and the input's HDR panel
   * wraps its values in `list`.
   */
  'PUT interface/hdr': ofDevice({ timeoutMs: 8000, body: v.union([hdrValues, v.object({ list: hdrValues })]) }),
  'PUT interface/reset/hdr': ofDevice({
    client: 'sharedApiClient',
    timeoutMs: 25_000,
    body: listOf({ interfaceId: id }),
  }),
  'PUT interface/ledhdr': ofDevice({
    body: listOf({ interfaceId: id, hdr: recordOf<Partial<HdrSettings>>() }),
    isInferred: true,
  }),
} satisfies EndpointTable;
