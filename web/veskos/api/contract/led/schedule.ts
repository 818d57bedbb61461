import * as v from 'valibot';
import { RelayChannelAction } from '../../../foundation/enums/schedule';
import type {
  BrightnessTable,
  LightSensor,
  MultiCard,
  PlanAttributes,
  PlanLogRecord,
  SchedulePlan,
} from '../../../foundation/types/schedule';
import { type EndpointTable, ofServiceViaDevice, returns } from '../endpoint';
import { filledText, id, listOf, recordOf } from '../fields';

/** The serial number of a device. Without one the request is about the current device. */
const sn = v.optional(filledText);

const listing = <Entry>() =>
  ofServiceViaDevice({ query: v.object({ sn }), reply: returns<{ list: Entry[] }>(), isInferred: true });

export const SCHEDULE_ENDPOINTS = {
  'GET vexhub/plan': listing<SchedulePlan>(),
  'GET vexhub/plan/history': listing<PlanLogRecord>(),
  'POST vexhub/plan': ofServiceViaDevice({ body: v.array(recordOf<Omit<SchedulePlan, 'id'>>()), isInferred: true }),
  'PUT vexhub/plan': ofServiceViaDevice({ body: v.array(recordOf<SchedulePlan>()), isInferred: true }),
  'DELETE vexhub/plan': ofServiceViaDevice({
    body: listOf({ sn: filledText, id }),
    isDestructive: true,
    isInferred: true,
  }),

  'GET vexhub/light-sensor': listing<LightSensor>(),
  'PUT vexhub/light-sensor': ofServiceViaDevice({
    body: listOf({ sn, id, table: recordOf<BrightnessTable>() }),
    isInferred: true,
  }),
  'GET vexhub/multi-card': listing<MultiCard>(),
  'GET vexhub/relay': listing<PlanAttributes & { screenId: number }>(),
  /** What an entry leaves out stays as it is. */
  'PUT vexhub/relay': ofServiceViaDevice({
    body: listOf({
      sn,
      screenId: id,
      mode: v.optional(id),
      startDelayTime: v.optional(id),
      channels: v.optional(listOf({ multiCardId: id, index: id, action: v.enum(RelayChannelAction) })),
    }),
    isInferred: true,
  }),
} satisfies EndpointTable;
