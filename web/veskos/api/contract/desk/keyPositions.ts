import * as v from 'valibot';
import { BindingWay, ConfigUseState } from '../../../foundation/enums/deskConfig';
import { CommandCategory } from '../../../foundation/enums/keyArea';
import type { Habit, KeyPositionBinding } from '../../../foundation/types/deskConfig';
import { type EndpointTable, returns } from '../endpoint';
import { between, id, integer, onOff } from '../fields';
import { HABIT, KEY_POSITIONS } from '../records/deskShapes';
import { ofDesk } from './addressees';

export const MAX_KEY_POSITION = 65_535;

const keyPosition = v.pipe(between(1, MAX_KEY_POSITION), v.integer());
const keyRange = { configId: id, habitId: id, areaType: v.enum(CommandCategory), projectId: v.string() };

const businessObject = v.object({
  id: v.union([v.string(), integer]),
  originId: v.optional(v.string()),
  expandField: v.optional(v.string()),
  type: v.optional(integer),
  parentId: v.optional(integer),
});
const objectsOfArea = { ...keyRange, businessObjects: v.array(businessObject), originId: v.optional(v.string()) };

const singleBinding = v.object({
  ...objectsOfArea,
  keyPosition,
  bindingWay: v.optional(v.enum(BindingWay)),
  areaId: v.optional(integer),
  currentPage: v.optional(integer),
  currentPagePos: v.optional(integer),
});

const wholeBinding = v.object({
  businessId: v.string(),
  businessType: v.enum(CommandCategory),
  businessDetailType: integer,
  positions: v.array(keyPosition),
  habitId: id,
  originId: v.string(),
  projectId: v.string(),
  hide: onOff,
});

const clearBinding = v.object({ ...objectsOfArea, unbindingWay: v.literal(1) });

export const KEY_POSITION_ENDPOINTS = {
  /** Reads habits. The query has either `habitId`, or `configId` with `state`. */
  'GET vexhub/video-station/habit': ofDesk({
    query: v.object({ habitId: v.optional(id), configId: v.optional(id), state: v.optional(v.enum(ConfigUseState)) }),
    reply: returns<Habit[]>([HABIT]),
  }),
  'GET vexhub/video-station/habit/list': ofDesk({
    query: v.object({ configId: id }),
    reply: returns<{ usingHabits: Habit[] }>({ usingHabits: [HABIT] }),
  }),
  'PUT vexhub/video-station/habit/active': ofDesk({ body: v.object({ configId: id, habitId: id }) }),
  'GET vexhub/video-station/habit/positions': ofDesk({
    query: v.object({ habitId: id, projectId: v.string() }),
    reply: returns<KeyPositionBinding[]>([KEY_POSITIONS]),
  }),

  'POST vexhub/video-station/position/singleBinding': ofDesk({ body: singleBinding }),
  'POST vexhub/video-station/position/mulBinding': ofDesk({ body: v.array(singleBinding), isInferred: true }),
  /** Lays objects on the first keys of the area, in their order. They give up the keys that they had. */
  'POST vexhub/video-station/position/anewBinding': ofDesk({
    body: v.object(objectsOfArea),
    isInferred: true,
  }),
  'POST vexhub/video-station/position/batchBinding': ofDesk({
    timeoutMs: 80_000,
    body: v.array(v.union([v.object({ ...keyRange, keyPosition, businessObject }), wholeBinding])),
  }),
  'POST vexhub/video-station/position/clearBinding': ofDesk({ body: clearBinding }),
  'POST vexhub/video-station/position/emptyBinding': ofDesk({ body: v.object(objectsOfArea) }),
  /** Frees the one key that the request names. */
  'DELETE vexhub/video-station/position/deleteBinding': ofDesk({
    body: singleBinding,
    isInferred: true,
  }),
} satisfies EndpointTable;
