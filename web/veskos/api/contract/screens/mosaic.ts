/*
 * Describes how the outputs of a screen are laid out, blended at their edges and sized. The
 * schemas build on each other: `feather` goes into `blending`, and `blending` into the outputs of
 * `mosaic`. The table then uses them at different depths, from the full layout down to the
 * blending alone.
 */
import * as v from 'valibot';
import { EdgeFusionMode, EdgeSide, ScreenType } from '../../../foundation/enums/screen';
import { type EndpointTable, ofServiceViaDevice, returns } from '../endpoint';
import { filledText, id, listOf, onOff, rectangle, rgb } from '../fields';
import { looseSwitch, ofDevices } from './fields';

/**
 * One entry for each edge side. The same list serves a whole output and a single area within it.
 */
const feather = listOf({ type: v.enum(EdgeSide), enable: onOff, gamma: id, width: id, areaIndex: v.optional(id) });

/**
 * A bare set of entries, not a schema, so that it can be spread into the outputs of `mosaic` and
 * also be a list item by itself. The feather request can thus change blending without sending
 * `pos` and `crop`.
 */
const blending = {
  interfaceId: id,
  feather: v.optional(feather),
  area: v.optional(listOf({ index: id, ...rectangle.entries, enable: onOff, feather: v.optional(feather) })),
};

/**
 * Every output must have both `pos` and `crop`, even when only its rotation changes.
 */
const mosaic = v.object({
  type: v.optional(v.number()),
  interfaceId: v.optional(id),
  /** The rectangle around the outputs. It may be left out, since the device works it out from the outputs again. */
  window: v.optional(rectangle),
  splice: v.optional(v.object({ row: v.optional(id), column: v.optional(id) })),
  isShowRect: v.optional(looseSwitch),
  outputs: listOf({
    ...blending,
    pos: rectangle,
    crop: rectangle,
    rotate: v.optional(v.object({ enable: onOff, angle: v.number() })),
  }),
});

/**
 * Takes fractions, for example a width of 1.5, since `v.number()` has no further check here.
 */
const switchedSize = v.object({ enable: onOff, width: v.number(), height: v.number() });
const bezels = v.object({ enable: onOff, width: id, height: id });

/**
 * The assessments of a crop mosaic and of a screen edge take their bodies from this table, so a
 * change to either entry also changes the question asked beforehand.
 */
export const SCREEN_MOSAIC_ENDPOINTS = {
  /** Sets the outputs of screens. A device that the list leaves out keeps its outputs. */
  'PUT vexhub/screen/mosaic': ofServiceViaDevice({
    body: listOf({
      guid: filledText,
      screenIdObj: v.optional(v.object({ id: v.optional(id), type: v.enum(ScreenType) })),
      mosaicList: listOf({ sn: filledText, mosaic }),
    }),
    isInferred: 'path',
  }),
  'PUT vexhub/screen/mosaic/feather': ofServiceViaDevice({
    body: listOf({
      guid: filledText,
      mosaicList: listOf({ sn: filledText, mosaic: v.object({ outputs: listOf(blending) }) }),
    }),
  }),
  'PUT vexhub/screen/assess/edge-Fusion-mode': ofServiceViaDevice({
    body: listOf({ guid: filledText, mosaic }),
    reply: returns<{ mode: EdgeFusionMode }[]>([{ mode: 0 }]),
  }),
  'POST vexhub/screen/edge-fusion-mode': ofServiceViaDevice({
    body: listOf({ guid: filledText, enable: onOff, mode: v.optional(v.enum(EdgeFusionMode)) }),
  }),
  'POST vexhub/screen/edge-fusion-flag': ofServiceViaDevice({
    body: listOf({ guid: filledText, enable: onOff, color: rgb, ...ofDevices }),
  }),
  'POST vexhub/screen/edge': ofServiceViaDevice({
    timeoutMs: 5000,
    body: v.object({ guid: filledText, reqScreenEdge: listOf({ edge: bezels }) }),
  }),
  'POST vexhub/screen/physical-size': ofServiceViaDevice({
    body: v.object({ guid: filledText, reqScreenPhysicalSize: listOf({ physicalSize: switchedSize }) }),
  }),
} satisfies EndpointTable;
