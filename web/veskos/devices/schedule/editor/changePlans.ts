// The changes of the plans that devices keep.
import { isEqual } from '../../../../common/isEqual';
import { toast } from '../../../../kit/toast/toast';
import { confirmChange } from '../../../api/changes/confirmChange';
import { type ChangeReply, type Failure, failedReply } from '../../../api/client/serviceReply';
import { deletePlan, postPlan, putPlan } from '../../../api/endpoints/schedule';
import { deviceManager } from '../../../device/core/DeviceManager';
import { PlanOperation } from '../../../foundation/enums/schedule';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import type { PlanEntry, SchedulePlan } from '../../../foundation/types/schedule';
import { describeOperation } from '../log/planLogRows';
import { PlanScope, takeDays } from '../planChanges';
import { rereadPlans } from '../startSchedule';

/** Confirms a change of the plans of some devices, and reads them again. `isDone` gets them as they are then. */
function confirmPlans(
  snList: readonly string[],
  request: Promise<ChangeReply>,
  isDone: (plans: readonly SchedulePlan[]) => boolean,
): Promise<Failure | undefined> {
  const read = async () => ((await Promise.all(snList.map(rereadPlans))).every(Boolean) ? undefined : failedReply());
  return confirmChange(request, read, () => isDone(snList.flatMap(listPlans))).finally(read);
}

/** Whether a device has this plan. All fields count, since the old plan may differ only by a last day that is gone. */
const isSame = (plan: SchedulePlan, entry: PlanEntry) => isEqual(plan, { ...entry, id: entry.id ?? plan.id });

const listPlans = (sn: string) => deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.planList) ?? [];

/** Gives devices new plans, or changes those that they have. */
export function sendPlans(entries: PlanEntry[], isNew: boolean): Promise<Failure | undefined> {
  const snList = [...new Set(entries.map(({ sn }) => sn))];
  return confirmPlans(snList, (isNew ? postPlan : putPlan)(entries, { sn: snList[0] }), (plans) =>
    entries.every((entry) => plans.some((plan) => isSame(plan, entry))),
  );
}

/**
 * Gives a plan as its device has it now. Another console may have taken days from it since it was shown, and the wall
 * must not change on those days after all.
 */
export async function readPlan(plan: SchedulePlan): Promise<SchedulePlan> {
  if (!plan.repeat) return plan;
  await rereadPlans(plan.sn);
  return listPlans(plan.sn).find(({ id }) => id === plan.id) ?? plan;
}

/** Takes days from a plan. One that would be left without any day is deleted as a whole. */
export async function removeDays(plan: SchedulePlan, date: string, scope: PlanScope) {
  const rest = takeDays(scope === PlanScope.all ? plan : await readPlan(plan), date, scope);
  const { sn, id } = plan;
  const request = rest ? putPlan([rest], { sn }) : deletePlan([{ sn, id }], { sn });
  const failure = await confirmPlans([sn], request, (plans) =>
    rest ? plans.some((one) => isSame(one, rest)) : plans.every((one) => one.id !== id),
  );
  if (failure) return failure;
  toast.success(describeOperation(plan, PlanOperation.delete));
  return undefined;
}
