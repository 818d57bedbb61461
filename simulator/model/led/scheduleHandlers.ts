import type { SCHEDULE_ENDPOINTS } from '../../../web/veskos/api/contract/led/schedule';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import {
  PlanChangeOrigin,
  PlanFailureReason,
  PlanOperation,
  RelayChannelAction,
} from '../../../web/veskos/foundation/enums/schedule';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { SchedulePlan } from '../../../web/veskos/foundation/types/schedule';
import { requireOnline, requireWritable } from '../deviceStatus';
import type { Handlers } from '../handler';
import { refuse } from '../Refusal';
import { getScreen } from '../screens/lookups';
import type { DeviceState } from '../state';
import { type Step, snapshot } from '../transact';
import { getById, getWritable, nextRecordId } from './lookups';

type ServiceStep = Step & { device: DeviceState | undefined };

const LONGEST_HISTORY = 1000;

/** Plans are kept, not run. */
export const scheduleHandlers: Handlers<typeof SCHEDULE_ENDPOINTS> = {
  'GET vexhub/plan': listing(({ planList }) => planList),
  'GET vexhub/plan/history': listing(({ planHistory }) => planHistory),
  'GET vexhub/light-sensor': listing(({ lightSensorList }) => lightSensorList),
  'GET vexhub/multi-card': listing(({ multiCardList }) => multiCardList),
  'GET vexhub/relay': listing(({ commonPlanAttr }) =>
    Object.entries(commonPlanAttr).map(([screenId, attributes]) => ({ screenId: Number(screenId), ...attributes })),
  ),

  'POST vexhub/plan': (step) => {
    for (const entry of step.body) {
      const plan = { ...entry, id: nextRecordId(step) };
      const device = getOwner(step, plan);
      device.planList.push(plan);
      log(step, device, PlanOperation.add, plan);
    }
  },
  'PUT vexhub/plan': (step) => {
    for (const plan of step.body) {
      const device = getOwner(step, plan);
      device.planList[indexOfPlan(device, plan.id)] = plan;
      log(step, device, PlanOperation.edit, plan);
    }
  },
  'DELETE vexhub/plan': (step) => {
    for (const { sn, id } of step.body) {
      const device = getWritable(step, sn);
      for (const plan of device.planList.splice(indexOfPlan(device, id), 1))
        log(step, device, PlanOperation.delete, plan);
    }
  },

  'PUT vexhub/light-sensor': (step) => {
    for (const { sn, id, table } of step.body) {
      getById(requireWritable(getNamed(step, sn)).lightSensorList, id, 'light sensor').table = table;
    }
  },

  'PUT vexhub/relay': (step) => {
    for (const { sn, screenId, mode, startDelayTime, channels = [] } of step.body) {
      const device = requireWritable(getNamed(step, sn));
      const { relay } = device.commonPlanAttr[screenId] ?? refuse(`screen ${screenId} has no relays`);
      for (const { multiCardId, index, action } of channels) {
        const card = device.multiCardList.find((other) => other.multiCardId === multiCardId);
        const channel = card?.channels[index] ?? refuse(`no channel ${index} on card ${multiCardId}`);
        if (action !== RelayChannelAction.keep) channel.state = action === RelayChannelAction.on ? OnOff.on : OnOff.off;
      }
      if (mode !== undefined) {
        relay.adjustMode = mode;
        step.report(device, DeviceReportTag.screenRelayModeTag, [{ screenId, mode }]);
      }
      if (startDelayTime !== undefined) {
        relay.startDelay = startDelayTime;
        step.report(device, DeviceReportTag.screenStartDelayTag, [{ screenId, startDelayTime }]);
      }
    }
  },
};

function listing<Entry>(read: (device: DeviceState) => Entry[]) {
  return (step: ServiceStep & { query: { sn?: string } }) => ({ list: read(getNamed(step, step.query.sn)) });
}

function getNamed({ getDevice, device }: ServiceStep, sn: string | undefined): DeviceState {
  return requireOnline(sn === undefined ? (device ?? refuse('no device named')) : getDevice(sn));
}

function getOwner(step: Step, { sn, screenId }: SchedulePlan): DeviceState {
  const device = getWritable(step, sn);
  getScreen(device, screenId);
  return device;
}

function indexOfPlan({ planList }: DeviceState, id: number): number {
  return planList.indexOf(getById(planList, id, 'plan'));
}

function log({ machine }: Step, { planHistory }: DeviceState, operation: PlanOperation, plan: SchedulePlan): void {
  planHistory.push({
    timeMs: machine.now(),
    origin: PlanChangeOrigin.userOperate,
    operation,
    result: PlanFailureReason.success,
    plan: snapshot(plan),
  });
  if (planHistory.length > LONGEST_HISTORY) planHistory.shift();
}
