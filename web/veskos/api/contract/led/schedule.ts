import * as v from 'valibot';
import { RelayChannelAction, RelayMode } from '../../../foundation/enums/schedule';
import type { BrightnessTable, PlanEntry } from '../../../foundation/types/schedule';
import { type EndpointTable, ofServiceViaDevice, returns } from '../endpoint';
import { filledText, id, listOf, recordOf } from '../fields';
import { LIGHT_SENSOR, MULTI_CARD, PLAN, PLAN_LOG_RECORD, SCREEN_RELAYS } from '../records/scheduleShapes';
import type { Defaults, Shape } from '../records/shape';

/** The serial number of a device. Without one the request is about the current device. */
const sn = v.optional(filledText);

const listing = <Entry>(entry: Shape<Entry>) =>
  ofServiceViaDevice({
    query: v.object({ sn }),
    reply: returns<{ list: Entry[] }>({ list: [entry] } as Defaults<{ list: Entry[] }>),
    isInferred: true,
  });

export const SCHEDULE_ENDPOINTS = {
  'GET vexhub/plan': listing(PLAN),
  'GET vexhub/plan/history': listing(PLAN_LOG_RECORD),
  'DELETE vexhub/plan/history': ofServiceViaDevice({
    body: v.object({ sn: filledText }),
    isInferred: true,
  }),
  'POST vexhub/plan': ofServiceViaDevice({ body: v.array(recordOf<PlanEntry>()), isInferred: true }),
  /** Changes plans, and adds those that have no id. So a change that splits a plan is one request. */
  'PUT vexhub/plan': ofServiceViaDevice({ body: v.array(recordOf<PlanEntry>()), isInferred: true }),
  'DELETE vexhub/plan': ofServiceViaDevice({
    body: listOf({ sn: filledText, id }),
    isInferred: true,
  }),

  'GET vexhub/light-sensor': listing(LIGHT_SENSOR),
  'PUT vexhub/light-sensor': ofServiceViaDevice({
    body: listOf({ sn, id, table: recordOf<BrightnessTable>() }),
    isInferred: true,
  }),
  'GET vexhub/multi-card': listing(MULTI_CARD),
  'GET vexhub/relay': listing(SCREEN_RELAYS),
  /** Changes relays. What an entry leaves out stays as it is. */
  'PUT vexhub/relay': ofServiceViaDevice({
    body: listOf({
      sn,
      screenId: id,
      mode: v.optional(v.enum(RelayMode)),
      startDelayTime: v.optional(id),
      channels: v.optional(listOf({ multiCardId: id, index: id, action: v.enum(RelayChannelAction) })),
    }),
    isInferred: true,
  }),
} satisfies EndpointTable;
