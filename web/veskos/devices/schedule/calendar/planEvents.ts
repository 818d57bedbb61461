import {
  DAY_MS,
  getPlanTimeRanges,
  LAST_SECOND,
  toDate,
  toDayTest,
  toSeconds,
} from '../../../api/contract/led/planTimes';
import { PlanStrategyKind } from '../../../foundation/enums/schedule';
import type { SchedulePlan } from '../../../foundation/types/schedule';

/** A channel of a multifunction card. Devices number their cards by themselves. */
export interface CardChannelRef {
  sn: string;
  multiCardId: number;
  index: number;
}

export interface PlanFilter {
  brightness: boolean;
  /** The filter for relays. When it is partly ticked, only the channels that are listed are shown. */
  relay: { checked: boolean; indeterminate: boolean; channelKeys: readonly CardChannelRef[] };
}

export const PLAN_FILTER_DEFAULT: PlanFilter = {
  brightness: true,
  relay: { checked: true, indeterminate: false, channelKeys: [] },
};

/** One run of a plan. Start and end are in the time of its device. */
export interface PlanEvent {
  id: string;
  start: Date;
  end: Date;
  allDay: boolean;
  /** The day that the run belongs to. */
  date: string;
  plan: SchedulePlan;
}

export const isSameCardChannel = (a: CardChannelRef, b: CardChannelRef) =>
  a.sn === b.sn && a.multiCardId === b.multiCardId && a.index === b.index;

export function passesFilter({ sn, type, relayStrategy }: SchedulePlan, { brightness, relay }: PlanFilter): boolean {
  if (type === PlanStrategyKind.brightness) return brightness;
  if (!relay.indeterminate) return relay.checked;
  if (!relayStrategy) return false;
  const own = { sn, multiCardId: relayStrategy.multiCardId, index: relayStrategy.channelIndex };
  return relay.channelKeys.some((channel) => isSameCardChannel(channel, own));
}

/** Lists what the plans do on these days, by day and time. */
export function listPlanEvents(plans: readonly SchedulePlan[], dates: readonly Date[]): PlanEvent[] {
  // The runs are put in order once, and not again for each day.
  const runs = plans
    .flatMap((plan) => {
      const isActing = toDayTest(plan);
      return getPlanTimeRanges(plan).map(({ startTime, endTime }, index) => ({
        plan,
        isActing,
        index,
        start: toSeconds(startTime),
        end: toSeconds(endTime),
      }));
    })
    .sort((a, b) => a.start - b.start || b.end - a.end);
  return dates.flatMap((from) => {
    const day = Math.floor(from.getTime() / DAY_MS);
    const date = toDate(day);
    return runs
      .filter(({ isActing }) => isActing(day))
      .map(({ plan, index, start, end }) => ({
        id: `${plan.sn} ${plan.id} ${day} ${index}`,
        start: new Date(day * DAY_MS + start * 1000),
        end: new Date(day * DAY_MS + end * 1000),
        allDay: start === 0 && end === LAST_SECOND,
        date,
        plan,
      }));
  });
}
