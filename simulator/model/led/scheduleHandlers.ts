/*
 * Answers the requests that read and change the plans, relays and light sensors of a device. The
 * reads share `listing`, which finds the device and wraps one of its lists. The writes go through
 * their entries in order and change the device's state directly, so a refusal in a later entry
 * comes when earlier ones are already written, and it is the surrounding transaction that has to
 * take them back. Changes to plans also leave a record in the history, and changes to relays are
 * reported to the console.
 */
import type { SCHEDULE_ENDPOINTS } from '../../../web/veskos/api/contract/led/schedule';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import {
  PlanChangeOrigin,
  PlanFailureReason,
  PlanOperation,
  RelayChannelAction,
  RelayMode,
} from '../../../web/veskos/foundation/enums/schedule';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { PlanEntry, SchedulePlan } from '../../../web/veskos/foundation/types/schedule';
import { requireOnline, requireWritable } from '../deviceStatus';
import type { Handlers } from '../handler';
import { refuse } from '../Refusal';
import { getScreen } from '../screens/lookups';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { getById, getWritable, nextRecordId } from './lookups';
import { addRecord } from './planRecords';

/**
 * The device is the one that the request itself is addressed to, if there is one. A serial number
 * in the query or body goes before it, see `getNamed`.
 */
type ServiceStep = Step & { device: DeviceState | undefined };

export const scheduleHandlers: Handlers<typeof SCHEDULE_ENDPOINTS> = {
  'GET vexhub/plan': listing(({ planList }) => planList),
  'GET vexhub/plan/history': listing(({ planHistory }) => planHistory),
  'GET vexhub/light-sensor': listing(({ lightSensorList }) => lightSensorList),
  'GET vexhub/multi-card': listing(({ multiCardList }) => multiCardList),
  'GET vexhub/relay': listing(({ commonPlanAttr }) =>
    Object.entries(commonPlanAttr).map(([screenId, attributes]) => ({ screenId: Number(screenId), ...attributes })),
  ),

  'POST vexhub/plan': (step) => {
    for (const entry of step.body) add(step, entry);
  },
  'PUT vexhub/plan': (step) => {
    for (const entry of step.body) {
      const { id } = entry;
      // Splitting a plan needs a change and an addition that succeed or fail together, so an entry
      // without an id is taken as a new plan here.
      if (id === undefined) {
        add(step, entry);
        continue;
      }
      // The plan is looked up on the device that the entry names. The entry then replaces it as a
      // whole, so a field that is left out is gone afterwards.
      const device = getOwner(step, entry);
      const plan = { ...entry, id };
      device.planList[indexOfPlan(device, id)] = plan;
      log(step, device, PlanOperation.edit, plan);
    }
  },
  'DELETE vexhub/plan': (step) => {
    for (const { sn, id } of step.body) {
      const device = getWritable(step, sn);
      // `splice` returns what it removed, which is how the deleted plan gets into the history.
      for (const plan of device.planList.splice(indexOfPlan(device, id), 1))
        log(step, device, PlanOperation.delete, plan);
    }
  },

  'DELETE vexhub/plan/history': (step) => {
    getWritable(step, step.body.sn).planHistory = [];
  },

  'PUT vexhub/light-sensor': (step) => {
    for (const { sn, id, table } of step.body) {
      // Only the table is exchanged. The reading and the channel of the sensor stay as they are.
      getById(requireWritable(getNamed(step, sn)).lightSensorList, id, 'light sensor').table = table;
    }
  },

  'PUT vexhub/relay': (step) => {
    for (const { sn, screenId, mode, startDelayTime, channels = [] } of step.body) {
      const named = getNamed(step, sn);
      // The power can be taken from a wall in any state of its device.
      const device = mode === undefined ? requireWritable(named) : requireOnline(named);
      const { relay } = device.commonPlanAttr[screenId] ?? refuse(`screen ${screenId} has no relays`);
      // Channels are set before the mode. If one entry does both, a stop remembers the states just
      // set here and then switches them off.
      for (const { multiCardId, index, action } of channels) {
        const card = device.multiCardList.find((other) => other.multiCardId === multiCardId);
        const channel = card?.channels[index] ?? refuse(`no channel ${index} on card ${multiCardId}`);
        if (action !== RelayChannelAction.keep) channel.state = action === RelayChannelAction.on ? OnOff.on : OnOff.off;
      }
      // Only a real change of mode switches anything. A second stop would otherwise remember every
      // relay as off, and the states from before the first stop would be lost.
      if (mode !== undefined && mode !== relay.adjustMode) switchAll(device, screenId, mode);
      if (mode !== undefined) {
        relay.adjustMode = mode;
        step.report(device, DeviceReportTag.screenRelayModeTag, [{ screenId, mode }]);
      }
      if (startDelayTime !== undefined) {
        relay.startDelay = startDelayTime;
        step.report(device, DeviceReportTag.screenStartDelayTag, [{ screenId, startDelayTime }]);
      }
      // The report carries all cards of the device, not just the changed channels. A new start
      // delay alone does not touch them.
      if (channels.length > 0 || mode !== undefined) {
        step.report(device, DeviceReportTag.multiCardTag, device.multiCardList);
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

/**
 * The screen is looked up only for the check, so that no plan is stored for a screen that the
 * device does not have.
 */
function getOwner(step: Step, { sn, screenId }: PlanEntry): DeviceState {
  const device = getWritable(step, sn);
  getScreen(device, screenId);
  return device;
}

/**
 * `getById` finds the plan and `indexOf` its place, by identity. Both callers need the place, to
 * replace or remove the plan.
 */
function indexOfPlan({ planList }: DeviceState, id: number): number {
  return planList.indexOf(getById(planList, id, 'plan'));
}

function add(step: Step, entry: PlanEntry): void {
  // The id comes after the spread, so one that was sent along with a new plan is overridden.
  const plan = { ...entry, id: nextRecordId(step) };
  const device = getOwner(step, plan);
  device.planList.push(plan);
  log(step, device, PlanOperation.add, plan);
}

/** Switches all relays of a screen. An emergency stop remembers what was on, for when it is over. */
function switchAll(device: DeviceState, screenId: number, mode: RelayMode): void {
  for (const { multiCardId, channels } of device.multiCardList.filter((card) => card.screenId === screenId)) {
    for (const channel of channels) {
      // The card is part of the key, since channel numbers start again on each card.
      const key = `${multiCardId}-${channel.index}`;
      // This has to come before the next line, which overwrites the state. A channel with nothing
      // remembered keeps its state when the mode is not a stop.
      if (mode === RelayMode.stopped) device.relaysBeforeStop[key] = channel.state;
      channel.state = mode === RelayMode.stopped ? OnOff.off : (device.relaysBeforeStop[key] ?? channel.state);
    }
  }
}

function log(step: Step, device: DeviceState, operation: PlanOperation, plan: SchedulePlan): void {
  const { userOperate } = PlanChangeOrigin;
  addRecord(step, device, { origin: userOperate, operation, result: PlanFailureReason.success, plan });
}
