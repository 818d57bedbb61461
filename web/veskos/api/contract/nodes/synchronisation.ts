/*
 * Describes, as plain data, the calls that read and set device timing and joint switching; loading
 * it sends nothing. A key joins an HTTP method to a path, so one path can stand under several
 * methods, as `node/genlock` does with GET and PUT. Requests are described by valibot schemas, and
 * replies by a TypeScript type next to a sample record. `satisfies` checks the table against
 * `EndpointTable` without widening it, so the exact keys and the type of each entry stay visible
 * to importers.
 */
import * as v from 'valibot';
import { GenlockSourceKind } from '../../../foundation/enums/synchronisation';
import type { DeviceLinkStatus, GenlockInfo, OneCtrlMultiEntry } from '../../../foundation/types/deviceSettings';
import { type EndpointTable, ofDevice, ofServiceViaDevice, returns } from '../endpoint';
import { filledText, id, integer, listOf, onOff } from '../fields';
import { GENLOCK, LINK_STATUS, UNIFORM_CONTROL } from '../records/deviceShapes';
import { ID } from '../records/shape';
import { nodeQuery, ofNode } from './fields';

/**
 * The four descriptive fields of a Link group member share this schema, so a stricter rule here
 * changes `ip`, `mac`, `name` and `version` together. It accepts a missing key, `undefined` and an
 * empty string, but refuses `null`: `{ sn: 'A1' }` fits the member's fields, while `{ sn: 'A1',
 * ip: null }` does not. Only `sn` must be there.
 */
const text = v.optional(v.string());

/** The requests that keep devices in step: genlock, uniform control and Link groups. */
export const SYNCHRONISATION_ENDPOINTS = {
  'PUT node/genlock': ofDevice({
    timeoutMs: 11_000,
    body: v.object({
      genlock: v.object({
        type: v.enum(GenlockSourceKind),
        frame: v.optional(id),
        phase: v.optional(v.unknown()),
        interfaceId: v.optional(id),
      }),
    }),
    isInferred: true,
  }),
  'POST node/genlock/internal-frame': ofDevice({ body: v.object({ frame: id }), isInferred: true }),
  'POST node/genlock/output': ofDevice({ body: v.object({ enable: onOff }), isInferred: true }),
  /** Reads the genlock, with the fields of both reports about it. */
  'GET node/genlock': ofDevice({
    query: nodeQuery,
    reply: returns<GenlockInfo & { genlockStatus: number }>(GENLOCK),
    isInferred: 'path',
  }),
  'GET node/ext-genlock': ofDevice({ query: nodeQuery, reply: returns<{ frame: number }>({ frame: 0 }) }),

  'PUT vexhub/project/union-switch': ofServiceViaDevice({
    body: v.object({
      projectId: v.union([v.string(), v.number()]),
      advanceCtrl: listOf({ modelId: id, enable: integer, masterDevice: v.optional(v.string()) }),
    }),
  }),
  'GET node/one-ctrl-multiple/config': ofDevice({
    query: nodeQuery,
    reply: returns<OneCtrlMultiEntry[]>([UNIFORM_CONTROL]),
  }),
  'GET node/one-ctrl-multiple/sync-source': ofDevice({
    query: nodeQuery,
    reply: returns<{ list: { interfaceId: number; modelId: number }[] }>({ list: [{ interfaceId: ID, modelId: 0 }] }),
  }),
  'POST node/one-ctrl-multiple/sync-source': ofDevice({
    body: ofNode({ list: listOf({ interfaceId: id, modelId: id }) }),
    isInferred: true,
  }),

  /** Reads how the device is cascaded with others, which it also reports. */
  'GET node/link/status': ofDevice({
    query: nodeQuery,
    reply: returns<DeviceLinkStatus[]>([LINK_STATUS]),
    isInferred: true,
  }),
  /** Makes a Link group or changes it, on all its members. */
  'PUT node/link/group': ofDevice({
    body: v.object({
      linkId: filledText,
      name: v.string(),
      list: listOf({ sn: v.string(), ip: text, mac: text, name: text, version: text }),
    }),
    isInferred: true,
  }),
  'DELETE node/link/group': ofDevice({ body: v.object({ linkId: v.string() }) }),
} satisfies EndpointTable;
