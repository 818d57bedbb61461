// The changes of the plans that devices keep.
import { isEqual } from '../../../../common/isEqual';
import { toast } from '../../../../kit/toast/toast';
import { changeAndRead } from '../../../api/changes/confirmChange';
import { createOnce } from '../../../api/changes/createOnce';
import { type Failure, failedReply } from '../../../api/client/serviceReply';
import { deletePlan, postPlan, putPlan } from '../../../api/endpoints/schedule';
import { lastingDevice } from '../../../api/stores/terms';
import { deviceManager } from '../../../device/core/DeviceManager';
import { PlanOperation } from '../../../foundation/enums/schedule';
import { formatMessage } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import type { PlanEntry, SchedulePlan } from '../../../foundation/types/schedule';
import { describeOperation } from '../log/planLogRows';
import { type PlanScope, takeDays } from '../planChanges';
import { rereadPlans } from '../startSchedule';

const rereadAll = async (snList: readonly string[]) =>
  (await Promise.all(snList.map(rereadPlans))).every(Boolean) ? undefined : failedReply();

/** Whether a device has this plan. All fields count, since the old plan may differ only by a last day that is gone. */
const isSame = (plan: SchedulePlan, entry: PlanEntry) => isEqual(plan, { ...entry, id: entry.id ?? plan.id });

const listPlans = (sn: string) => deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.planList) ?? [];

const listDevices = (entries: readonly PlanEntry[]) => [...new Set(entries.map(({ sn }) => sn))];

const areKept = (entries: readonly PlanEntry[]) =>
  entries.every((entry) => listPlans(entry.sn).some((plan) => isSame(plan, entry)));

/** Reads whether the devices have these plans by now, which a slow service may have given them without an answer. */
export async function haveCome(entries: readonly PlanEntry[]): Promise<boolean> {
  return !(await rereadAll(listDevices(entries))) && areKept(entries);
}

/** Gives devices new plans, or changes those that they have. */
export async function sendPlans(entries: PlanEntry[], isNew: boolean): Promise<Failure | undefined> {
  const snList = listDevices(entries);
  const [sn] = snList;
  const send = () => (isNew ? postPlan : putPlan)(entries, { sn });
  const what = `${sn} ${JSON.stringify(entries)}`;
  return (
    await createOnce(
      what,
      send,
      () => rereadAll(snList),
      () => areKept(entries),
    )
  ).failure;
}

/**
 * Gives the plans of a wall as the devices of these entries have them now. No report tells of one that another console has
 * made, and two for the same hours would work against each other.
 */
export async function readBeside(entries: readonly PlanEntry[], known: readonly SchedulePlan[]) {
  const screens = new Map(entries.map(({ sn, screenId }) => [sn, screenId]));
  await rereadAll([...screens.keys()]);
  const own = [...screens].flatMap(([sn, id]) => listPlans(sn).filter(({ screenId }) => screenId === id));
  return [...known.filter(({ sn }) => !screens.has(sn)), ...own];
}

/** All that makes a plan what the operator has seen. Only days may be taken from it meanwhile. */
const withoutLostDays = ({ repeat, ...plan }: SchedulePlan) => ({
  ...plan,
  repeat: repeat && { ...repeat, exceptDates: undefined, endDate: undefined },
});

/**
 * Gives a plan as its device has it now. Another console may have taken days from it since it was shown, and the wall
 * must not change on those days after all. Gives nothing if it was deleted, or if its id means another plan by now.
 */
export async function readPlan(plan: SchedulePlan): Promise<SchedulePlan | undefined> {
  await rereadPlans(plan.sn);
  const now = listPlans(plan.sn).find(({ id }) => id === plan.id);
  return now && isEqual(withoutLostDays(now), withoutLostDays(plan)) ? now : undefined;
}

/** Takes days from a plan. One that would be left without any day is deleted as a whole. */
export async function removeDays(plan: SchedulePlan, date: string, scope: PlanScope) {
  const device = lastingDevice(plan.sn);
  const now = await readPlan(plan);
  // One that others have deleted needs no deletion, but another plan may have its id by now.
  if (!now) return listPlans(plan.sn).some(({ id }) => id === plan.id) ? formatMessage({ id: 'plan-gone' }) : undefined;
  const rest = takeDays(now, date, scope);
  const { sn, id } = plan;
  const request = rest ? putPlan([rest], device) : deletePlan([{ sn, id }], device);
  const read = () => rereadAll([sn]);
  const areTaken = () => (rest ? areKept([rest]) : listPlans(sn).every((one) => one.id !== id));
  const failure = await changeAndRead(request, read, areTaken);
  if (failure) return failure;
  toast.success(describeOperation(plan, PlanOperation.delete));
  return undefined;
}
