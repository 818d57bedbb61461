import { findCommonDay, toDate, toDay } from '../../api/contract/led/planTimes';
import type { PlanEntry, SchedulePlan } from '../../foundation/types/schedule';

/** The days of a repeated plan that a change is about. */
export enum PlanScope {
  this = 'this-plan',
  future = 'this-and-future-plan',
  all = 'all-plan',
}

const hasDay = (plan: PlanEntry) => findCommonDay([plan]) !== undefined;

const without = (plan: SchedulePlan, date: string): SchedulePlan => ({
  ...plan,
  repeat: { ...plan.repeat, exceptDates: [...(plan.repeat?.exceptDates ?? []), date] },
});

/** Ends a plan on the day before this one. One that another console has ended earlier stays as it is. */
function endedBefore(plan: SchedulePlan, date: string): SchedulePlan {
  const last = Math.min(toDay(date) - 1, toDay(plan.repeat?.endDate ?? date));
  return { ...plan, repeat: { ...plan.repeat, endDate: toDate(last) } };
}

/** Gives what is left of a plan when this day, or this and all later ones, are taken from it. */
export function takeDays(plan: SchedulePlan, date: string, scope: PlanScope): SchedulePlan | undefined {
  if (!plan.repeat || scope === PlanScope.all) return undefined;
  const rest = scope === PlanScope.this ? without(plan, date) : endedBefore(plan, date);
  return hasDay(rest) ? rest : undefined;
}

/** Gives the plan with which the editor begins. Only a change of all days is about the plan itself. */
export function toEdited(plan: SchedulePlan, date: string, scope: PlanScope): PlanEntry {
  if (!plan.repeat || scope === PlanScope.all) return plan;
  const { id: _, repeat, ...others } = plan;
  return scope === PlanScope.this ? { ...others, startDate: date } : { ...others, startDate: date, repeat };
}

/**
 * Makes the plans of the one request that changes these days. The first edited plan takes the place of the old one,
 * unless something is left of that.
 */
export function splitPlan(
  old: SchedulePlan,
  date: string,
  scope: PlanScope,
  edited: readonly Omit<PlanEntry, 'id'>[],
): PlanEntry[] {
  const rest = takeDays(old, date, scope);
  if (rest) return [rest, ...edited];
  return edited.map((plan, index) => (index === 0 && plan.sn === old.sn ? { ...plan, id: old.id } : plan));
}
