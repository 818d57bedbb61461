/*
 * Describes the requests that read interfaces and change their settings, for inputs, outputs and
 * network ports. Many writes take a list with one record per interface, so that one request can
 * change several, while others, such as those for the IP address and the HDMI driver, take a
 * single record. Every entry goes through `ofDevice` without naming a client, so all of them use
 * `apiClient`. Records made by `recordOf` are typed for callers, but their fields are not checked
 * at run time.
 */
import * as v from 'valibot';
import { type PullStreamState, SdiMatrixSourceType } from '../../../foundation/enums/interface';
import type { CutoutSettings, InputImageQuality, KeyColour } from '../../../foundation/types/inputPicture';
import type { InterfaceRecord, InterfaceTestPattern, ThreeDSource } from '../../../foundation/types/interface';
import type { SdiMatrixOutput, SdiMatrixSourceGroup } from '../../../foundation/types/sdiMatrix';
import { type EndpointTable, ofDevice, returns } from '../endpoint';
import { between, id, integer, listOf, onOff, port, recordOf, rectangle } from '../fields';
import { PICKED_COLOUR } from '../records/commonShapes';
import { INTERFACE, SDI_MATRIX_GROUP, SDI_MATRIX_OUTPUT } from '../records/interfaceShapes';
import { thumbTiming } from './timing';

/**
 * The query for exactly one interface, which must be given. 'GET interface/list-detail' has its
 * own query because the id is optional there. Bodies spell the field out, since `listOf` takes
 * bare entries and not a finished schema.
 */
const ofInterface = v.object({ interfaceId: id });

/** What the outputs of one type of connector can show, and what they show now. */
interface OutputDisplay {
  /**
   * The sources that can be chosen, in groups. A choice is sent with 'POST
   * interface/output-display' as a `sourceType` and a `sourceId`, which may be negative because it
   * is checked as `integer` and not as `id`.
   */
  groups: SdiMatrixSourceGroup[];
  /**
   * The outputs with what they show at present.
   */
  list: SdiMatrixOutput[];
}

/**
 * The limits differ by request, so don't share them: `mode` is 0 or 1 for the DP driver, 0 to 2
 * for the HDMI driver and 0 to 4 for the HDMI mode. A mosaic is fixed at one row and two columns,
 * which is why `index` can only be 0 or 1. `preEmphasisLevel` may be a number or its digits as
 * text, so 3 and "3" pass, but "" and "-1" fail. The stream request reuses the `thumbTiming`
 * schema of the timing checks, so a record that has the right form for a check has it here too.
 */
export const INTERFACE_SETTING_ENDPOINTS = {
  'GET interface/list-detail': ofDevice({
    query: v.object({ online: v.optional(onOff), interfaceId: v.optional(id) }),
    reply: returns<InterfaceRecord[]>([INTERFACE]),
  }),
  'PUT interface/general': ofDevice({ body: listOf({ interfaceId: id, general: v.object({ name: v.string() }) }) }),
  'PUT interface/hdcp': ofDevice({
    body: listOf({ interfaceId: id, hdcp: v.object({ enable: onOff, preset: between(0, 3) }) }),
    isInferred: true,
  }),

  // Inputs
  'PUT interface/image-quality': ofDevice({
    body: listOf({ interfaceId: id, imageQuality: recordOf<Partial<InputImageQuality>>() }),
  }),
  'PUT interface/cutout': ofDevice({ body: listOf({ interfaceId: id, cutout: recordOf<Partial<CutoutSettings>>() }) }),
  /** Starts, moves or ends the picking of a key colour. The reply has the colour under the cursor. */
  'PUT interface/cutout/color': ofDevice({
    body: v.object({
      type: id,
      interfaceId: id,
      cursor: v.object({ enable: v.optional(onOff), pos: v.optional(v.object({ x: v.number(), y: v.number() })) }),
    }),
    reply: returns<{ cursor: { color: KeyColour } }>(PICKED_COLOUR),
  }),
  'PUT interface/remove-interlace': ofDevice({
    body: listOf({ interfaceId: id, removeInterlace: v.object({ enable: onOff }) }),
  }),
  /** Sets the 3D format. `threeD` is the format itself, or has it as `presetSource`. */
  'PUT interface/three-d': ofDevice({
    body: listOf({ interfaceId: id, threeD: recordOf<ThreeDSource | { presetSource: ThreeDSource }>() }),
  }),
  'PUT interface/compatibility-mode': ofDevice({ body: listOf({ interfaceId: id, compatibilityMode: onOff }) }),
  'POST interface/mosaic': ofDevice({
    body: v.object({
      interfaceId: id,
      row: v.literal(1),
      column: v.literal(2),
      index: onOff,
      enable: onOff,
      position: rectangle,
      mosaicGroup: between(0, 16),
    }),
  }),
  'PUT interface/reverseControl': ofDevice({
    body: listOf({ interfaceId: id, reverseControl: v.object({ ip: v.string(), port, enable: onOff }) }),
  }),
  'PUT interface/input/driver': ofDevice({
    body: listOf({
      interfaceId: id,
      driverMode: v.optional(id),
      swingLevel: v.optional(id),
      CDRLevel: v.optional(id),
      EQLevel: v.optional(id),
    }),
    isInferred: true,
  }),

  // Outputs
  'PUT interface/test-pattern': ofDevice({
    body: listOf({ interfaceId: id, testPattern: recordOf<Partial<InterfaceTestPattern>>() }),
    isInferred: true,
  }),
  'POST interface/sendmode': ofDevice({ body: listOf({ interfaceId: id, sendMode: between(0, 2) }) }),
  'PUT interface/hdmi/output/driver': ofDevice({
    body: v.object({ interfaceId: id, mode: between(0, 2), deEmphasisLevel: id, swingLevel: id, resistanceLevel: id }),
  }),
  'PUT interface/hdmi/output/mode': ofDevice({ body: v.object({ interfaceId: id, mode: between(0, 4) }) }),
  'PUT interface/dp/output/driver': ofDevice({
    body: v.object({ interfaceId: id, mode: onOff, preEmphasisLevel: v.union([id, v.pipe(v.string(), v.digits())]) }),
  }),
  /** The path is spelt as the devices know it. */
  'PUT interace/mvr/aspect-ratio-lock': ofDevice({
    body: listOf({ interfaceId: id, locked: onOff }),
    isInferred: true,
  }),
  'GET interface/output-display': ofDevice({
    query: v.object({ interfaceType: id }),
    reply: returns<OutputDisplay>({ groups: [SDI_MATRIX_GROUP], list: [SDI_MATRIX_OUTPUT] }),
  }),
  'POST interface/output-display': ofDevice({
    timeoutMs: 10_000,
    body: listOf({ interfaceId: id, sourceType: v.enum(SdiMatrixSourceType), sourceId: integer }),
    isInferred: true,
  }),

  // Network ports
  'PUT interface/ip': ofDevice({
    body: v.object({ interfaceId: id, dhcp: onOff, ip: v.string(), netmask: v.string(), gateway: v.string() }),
  }),
  'GET interface/stream': ofDevice({ query: ofInterface, reply: returns<{ state: PullStreamState }>({ state: 0 }) }),
  'PUT interface/stream': ofDevice({
    body: v.object({
      streamInfo: listOf({ interfaceId: id, destIp: v.string(), port, srcIp: v.string(), role: id }),
      thumbTiming,
      colorSpace: id,
      colorDepth: id,
      SSRC: v.optional(id),
      packetType: v.optional(id),
      packetReadSchedual: v.optional(id),
      packetMode: v.optional(id),
    }),
  }),
} satisfies EndpointTable;
