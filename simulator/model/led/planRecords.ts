/*
 * Stamps the outcome of a plan with the time of its device and keeps it in the history of that
 * device, up to a largest length. It also gives devices without a history an invented week of
 * dimming. Both ways push the newest record last, so the oldest is at the front.
 */
import {
  BrightnessAdjustMode,
  PlanChangeOrigin,
  PlanFailureReason,
  PlanStrategyKind,
} from '../../../web/veskos/foundation/enums/schedule';
import { ScreenType } from '../../../web/veskos/foundation/enums/screen';
import type { PlanLogRecord, SchedulePlan } from '../../../web/veskos/foundation/types/schedule';
import { findScreen } from '../screens/lookups';
import type { DeviceState, ServiceState } from '../state';
import { type Step, snapshot } from '../transact';

const LONGEST_HISTORY = 10_000;
const HOUR_MS = 3_600_000;
const DAY_HOURS = 24;

/** The time on the clock of the device. Plans run by this clock, and their records carry its time. */
export const readClockMs = ({ machine }: Step, { clockInfo }: DeviceState) => machine.now() + clockInfo.offsetMs;

export function addRecord(step: Step, device: DeviceState, record: Omit<PlanLogRecord, 'timeMs' | 'screenName'>): void {
  const { planHistory } = device;
  const screenName = findScreen(device, record.plan.screenId)?.name;
  planHistory.push({ ...snapshot(record), timeMs: readClockMs(step, device), screenName });
  // A negative count removes nothing, so a history below the limit stays whole. With 10,001
  // records the count is 1, and the oldest goes.
  planHistory.splice(0, planHistory.length - LONGEST_HISTORY);
}

/** Records a week of dimmed evenings, so that the walls have a past. On one evening a port had no cable. */
export function recordPastWeek({ devices }: ServiceState, nowMs: number): void {
  for (const { baseInfo, screenList, planHistory, multiCardList } of Object.values(devices)) {
    const screen = screenList.find(({ type }) => type === ScreenType.LED);
    // A device that already has a history is passed over, so a second call adds nothing to it.
    if (!screen || multiCardList.length === 0 || planHistory.length > 0) continue;
    for (let hoursAgo = 7 * DAY_HOURS; hoursAgo > 0; hoursAgo -= DAY_HOURS / 4) {
      // The steps are six hours long, from 168 down to 6, which makes 28 records. 168 / 6 = 28
      // leaves 0 and gives 80, 27 leaves 3 and gives 60, 26 leaves 2 and gives 40.
      const targetBrightness = [80, 60, 40, 60][(hoursAgo / (DAY_HOURS / 4)) % 4] ?? 80;
      const isFlawed = hoursAgo === 2 * DAY_HOURS;
      planHistory.push({
        timeMs: nowMs - hoursAgo * HOUR_MS,
        origin: PlanChangeOrigin.device,
        result: isFlawed ? PlanFailureReason.boxOffline : PlanFailureReason.success,
        plan: makePastPlan(baseInfo.sn, screen.screenId, targetBrightness),
        screenName: screen.name,
        targetBrightness,
        actualBrightness: isFlawed ? targetBrightness - 5 : targetBrightness,
        ...(isFlawed && { isPartial: true, offline: [{ port: 4, cabinets: [1, 2, 3] }] }),
      });
    }
  }
}

const makePastPlan = (sn: string, screenId: number, brightness: number): SchedulePlan => ({
  id: 0,
  sn,
  screenId,
  type: PlanStrategyKind.brightness,
  brightnessStrategy: {
    adjustMode: BrightnessAdjustMode.specifiedLight,
    startTime: '00:00:00',
    endTime: '23:59:59',
    brightness,
  },
  startDate: '2024-01-01',
  repeat: { everyDays: 1 },
});
