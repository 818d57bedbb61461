/*
 * Declares the requests that place LED cabinets on canvases, turn, lock and group them, and manage
 * views, each under a key made of its HTTP verb and path. An entry pairs a target helper with
 * valibot schemas for what is sent and, for the two reads, the shape of the answer. Paths
 * beginning with `vexhub/` go through `ofServiceViaDevice`, the others through `ofDevice`. Field
 * sets used by several requests are plain objects that are spread into each body, so a change to
 * one reaches every request that spreads it.
 */
import * as v from 'valibot';
import type { CabinetGroupRecord, LedScreenShare } from '../../../foundation/types/topology';
import { type EndpointTable, ofDevice, ofServiceViaDevice, returns } from '../endpoint';
import { filledText, id, integer, listOf, onOff, rectangle } from '../fields';
import { CABINET_GROUP, LED_SHARE } from '../records/wallShapes';
import { ids, pixels, topologySelection } from './ledFields';

/**
 * Both coordinates are required wherever a point is used: in `relativePosition` of an update and
 * in `cabinetPosition` of a placed cabinet.
 */
const point = v.object({ x: integer, y: integer });
/**
 * Kept as bare entries rather than a schema, because one request adds `topologyList` to it while
 * `canvas/topology` sends it as it stands. `canvas/mapping` does not use it and names canvases by
 * `canvasId` instead.
 */
const canvasTarget = { sn: filledText, canvasIDs: ids };
/**
 * Spread into the creation and the update of a group. Removing cabinets from a group and deleting
 * one send no owner, only `groupId`.
 */
const groupOwner = { deviceSn: filledText, guid: filledText };

/**
 * `satisfies` checks the entries yet keeps the literal keys, which an annotation with
 * `EndpointTable` would widen. Since `angle` is a final position, a cabinet at 90 that turns by
 * another 90 needs 180, and one at 270 needs 0, as the picklist refuses 360. A new group needs
 * name, colour and cabinets, while an update needs `groupId` and may leave those three out.
 */
export const TOPOLOGY_ENDPOINTS = {
  /** Reads LED screens: without guids all, and with an empty guid the canvases that no screen has. */
  'GET vexhub/screen/topology': ofServiceViaDevice({
    query: v.object({ guids: v.optional(v.array(v.string())) }),
    reply: returns<LedScreenShare[]>([LED_SHARE]),
    isInferred: true,
  }),
  'POST vexhub/screen/update-topology': ofServiceViaDevice({
    body: listOf({ ...topologySelection, relativePosition: point }),
  }),
  /** Lays cabinets out in one of the ways of `QuickTopologyType`. */
  'POST vexhub/screen/quick-topology': ofServiceViaDevice({
    body: v.object({ ...topologySelection, quickTopologyType: id }),
  }),
  'POST vexhub/screen/topology-layout': ofServiceViaDevice({
    body: v.object({ ...topologySelection, layout: v.object({ row: pixels, column: pixels }) }),
    isInferred: true,
  }),
  'POST vexhub/screen/delete-topology': ofServiceViaDevice({
    body: v.object(topologySelection),
    isInferred: true,
  }),
  /** Turns cabinets. The angle is the one that they have afterwards, not the one by which they are turned. */
  'POST vexhub/screen/cabinet-rotation': ofServiceViaDevice({
    timeoutMs: 30_000,
    body: v.object({ ...topologySelection, angle: v.picklist([0, 90, 180, 270]) }),
    isInferred: true,
  }),
  /** Puts the cabinets of `topologyList` on the first of the canvases. */
  'POST screen/cabinets/topology': ofDevice({
    body: listOf({ ...canvasTarget, topologyList: v.optional(listOf({ cabinetID: id, cabinetPosition: point })) }),
    isInferred: true,
  }),
  'POST vexhub/screen/canvas/topology': ofServiceViaDevice({ body: listOf(canvasTarget), isInferred: 'path' }),
  'PUT vexhub/screen/canvas/mapping': ofServiceViaDevice({
    body: listOf({ sn: filledText, data: listOf({ canvasId: id }) }),
  }),
  'POST screen/topology/send': ofDevice({}),
  'PUT screen/topology/import-confirm': ofDevice({
    body: v.object({ guid: filledText, confirm: onOff }),
    isInferred: true,
  }),
  'PUT screen/lock': ofDevice({ body: v.object({ screenId: id, lock: onOff }), isInferred: true }),

  'GET vexhub/screen/cabinet-group': ofServiceViaDevice({
    query: v.object({ guid: v.optional(v.string()) }),
    reply: returns<CabinetGroupRecord[]>([CABINET_GROUP]),
    isInferred: true,
  }),
  'POST screen/cabinet-group': ofDevice({
    body: listOf({ ...groupOwner, name: v.string(), color: v.string(), cabinetIDs: ids }),
    isInferred: true,
  }),
  'PUT screen/cabinet-group': ofDevice({
    body: listOf({
      ...groupOwner,
      groupId: id,
      name: v.optional(v.string()),
      color: v.optional(v.string()),
      cabinetIDs: v.optional(ids),
    }),
  }),
  'PUT screen/cabinet-group/remove': ofDevice({
    body: listOf({ groupId: id, cabinetIDs: ids }),
    isInferred: true,
  }),
  'DELETE screen/cabinet-group': ofDevice({ body: listOf({ groupId: id }), isInferred: true }),

  // Creates a view, which is a sub-screen.
  'POST screen/view/create': ofDevice({
    body: v.object({ screenGuid: filledText, name: v.optional(v.string()), window: rectangle }),
  }),
  'POST screen/view/general': ofDevice({
    body: v.object({ id, general: v.object({ name: v.string() }), window: v.optional(rectangle) }),
    isInferred: true,
  }),
  'DELETE screen/view': ofDevice({ body: v.object({ id }), isInferred: true }),
} satisfies EndpointTable;
