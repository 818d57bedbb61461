/*
 * Describes the requests that read and change the cards of a device and their connectors: modes,
 * capacity, lent resources, network, synchronisation and Dante audio. Everything here goes through
 * `ofDevice`. Most bodies are built with `ofCard`, which puts a required `slotId` and `modelId`
 * before the request's own fields, or with `ofNode`, which adds an optional `nodeId`. Replies that
 * name their card combine `OfCard` as the type with `CARD` as the matching part of the shape.
 */
import * as v from 'valibot';
import { AudioChannelType, DanteMode } from '../../../foundation/enums/audio';
import { VpuBorrowMode } from '../../../foundation/enums/cards';
import { ConnectorBackupRole, ConnectorCapacity } from '../../../foundation/enums/deviceData';
import { PortWorkMode } from '../../../foundation/enums/ports';
import type { SubcardSettingState } from '../../../foundation/types/device';
import type { DanteInfo, NetworkAddress, VpuBorrowRelation } from '../../../foundation/types/deviceSettings';
import { type EndpointTable, ofDevice, returns } from '../endpoint';
import { id, integer, listOf, onOff, recordOf } from '../fields';
import { DANTE, SUBCARD_STATE, VPU_RELATION } from '../records/deviceShapes';
import { ofCard, ofNode } from './fields';

/**
 * The reply side of what `ofCard` demands in a request. The answers of `node/mvr/card` and
 * `node/ipc/card` extend it with their own fields.
 */
interface OfCard {
  slotId: number;
  modelId: number;
}

/**
 * Spread into the reply shapes of the MVR and IPC cards. It has to keep the same fields as
 * `OfCard`, or the shape and the declared type of those answers drift apart.
 */
const CARD = { slotId: 0, modelId: 0 };

/**
 * Accepts either form and converts neither: 2 stays a number and "2" stays text. NaN, null and
 * booleans fail both branches, so the request is refused. `masterSlaveSetup`, `controlInterface`
 * and `registerMode` use it.
 */
const numberOrText = v.union([v.number(), v.string()]);

/**
 * The list in `node/subcard/mode` is a `v.array` because `ofCard` already returns a finished
 * object schema, whereas `listOf` is given bare fields. `capacityMode` is a picklist, so a new
 * member of `ConnectorCapacity` is refused until it is added there, unlike the `v.enum` fields,
 * which follow their enums. Reading `node/dante` takes `interfaceId` as text, though
 * `node/dante-mode` and `node/dante_channel` take an `id`. In a connector copy with `interfaceId`
 * 1 and `copyInterfaceId` 2, output 2 repeats output 1.
 */
export const CARD_ENDPOINTS = {
  /** Reads the mode of a card, and whether it is still taking on a setting. */
  'GET node/subcard/mode': ofDevice({
    query: ofNode({ startSlotId: id, endSlotId: id }),
    reply: returns<(SubcardSettingState & { mode: number })[]>([{ ...SUBCARD_STATE, mode: 0 }]),
  }),
  'PUT node/subcard/mode': ofDevice({
    client: 'sharedApiClient',
    body: ofNode({
      list: v.array(
        ofCard({
          mode: integer,
          /** Which connectors work, on cards that have more than they can drive. */
          connectors: v.optional(listOf({ interfaceId: id, workMode: v.enum(ConnectorBackupRole) })),
        }),
      ),
    }),
    isInferred: true,
  }),
  /** Changes the capacity of connectors. This takes outputs out of their screens, and inputs out of their layers. */
  'PUT node/subcard/capacity': ofDevice({
    body: v.object({
      capacityMode: v.picklist([ConnectorCapacity.SL, ConnectorCapacity.DL, ConnectorCapacity._4k]),
      interfaces: v.array(id),
    }),
    isInferred: true,
  }),
  /** Makes the output `copyInterfaceId` repeat what `interfaceId` puts out. */
  'PUT node/subcard/connector-copy': ofDevice({
    timeoutMs: 15_000,
    body: listOf({ slotId: v.optional(id), interfaceId: id, copyInterfaceId: id, enable: onOff }),
    isInferred: true,
  }),

  'GET node/vpu/resource': ofDevice({
    reply: returns<{ relations: VpuBorrowRelation[] }>({ relations: [VPU_RELATION] }),
  }),
  /** Lends the resources of a card to another one. The card leaves its screens. */
  'POST node/vpu/resource': ofDevice({
    timeoutMs: 10_000,
    body: v.object({ relations: listOf({ slotId: id, mode: v.enum(VpuBorrowMode), relatedSlotId: id }) }),
  }),

  'GET node/mvr/card': ofDevice({
    query: ofCard({ nodeId: v.optional(id) }),
    reply: returns<OfCard & { aspectRatio: number; mode: number }>({ ...CARD, aspectRatio: 0, mode: 0 }),
  }),
  'PUT node/mvr/card': ofDevice({
    body: ofCard({ aspectRatio: v.optional(integer), interfaces: v.optional(v.array(v.unknown())) }),
    isInferred: true,
  }),
  'POST node/mvr/mode': ofDevice({ body: ofCard({ mode: integer }), isInferred: true }),

  'GET node/ipc/card': ofDevice({
    query: ofCard({}),
    reply: returns<OfCard & { network: NetworkAddress }>({
      ...CARD,
      network: { dhcp: 0, ip: '', netmask: '', gateway: '' },
    }),
  }),
  'PUT node/ipc/card': ofDevice({ body: ofCard({ network: recordOf<NetworkAddress>() }), isInferred: true }),

  'PUT node/ptp': ofDevice({
    body: ofCard({
      groupId: id,
      syncEnable: onOff,
      region: id,
      masterSlaveSetup: v.optional(numberOrText),
      notifyMessageInterval: v.optional(integer),
      syncMessageInterval: v.optional(integer),
      delayMessageInterval: v.optional(integer),
    }),
  }),
  'POST node/fec': ofDevice({ body: ofCard({ fecEnable: onOff }), isInferred: true }),
  'POST node/nmos': ofDevice({
    body: ofCard({ controlInterface: numberOrText, registerMode: numberOrText }),
    isInferred: true,
  }),

  'GET node/dante': ofDevice({ query: v.object({ interfaceId: v.string() }), reply: returns<DanteInfo[]>([DANTE]) }),
  'POST node/dante-mode': ofDevice({
    body: v.object({ interfaceId: id, danteMode: v.enum(DanteMode) }),
    isInferred: true,
  }),
  'POST node/dante_channel': ofDevice({
    body: listOf({
      interfaceId: id,
      channelId: id,
      channelIndex: id,
      channelType: v.enum(AudioChannelType),
      channelLabel: v.string(),
    }),
  }),

  'PUT node/sender-fiber/mode': ofDevice({
    body: v.object({ fiberPortId: id, workMode: v.enum(PortWorkMode) }),
    isInferred: true,
  }),
  'PUT node/sender-fiber/loop-switch': ofDevice({
    body: v.object({ fiberPortId: id, loopSwitch: onOff }),
    isInferred: true,
  }),
} satisfies EndpointTable;
