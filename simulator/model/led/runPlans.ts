/*
 * Compares what the plans of a device want at this moment with the runs noted in planRuns, and
 * acts on the differences. Each call first works out a wish for every plan, then ends runs that
 * are over, then starts or changes the others. A wish is a brightness in per cent, a relay action,
 * NOTHING, or undefined when the plan wants nothing to happen now. A run keeps the plan as it was
 * carried out, its last wish and the brightness from before, which is what ending it needs.
 * Brightness goes through dimScreens, relays through switchRelay, possibly after a delay.
 */
import {
  actsOn,
  DAY_MS,
  getPlanTimeRanges,
  LAST_SECOND,
  toDeviceTime,
  toSeconds,
} from '../../../web/veskos/api/contract/led/planTimes';
import { DynamicRangeMode } from '../../../web/veskos/foundation/enums/colour';
import { DEVICE_BLOCKING_STATES, DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import { LinkState } from '../../../web/veskos/foundation/enums/interface';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import {
  BrightnessAdjustMode,
  PlanChangeOrigin,
  PlanChartStyle,
  PlanFailureReason,
  RelayChannelAction,
  RelayMode,
  RelayStrategyKind,
  TemperatureKind,
} from '../../../web/veskos/foundation/enums/schedule';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { CabinetRecord } from '../../../web/veskos/foundation/types/cabinet';
import type { BrightnessTable, RelayRange, SchedulePlan } from '../../../web/veskos/foundation/types/schedule';
import { dimScreens, nameSubScreen } from '../screens/dimScreens';
import { findScreen } from '../screens/lookups';
import type { DeviceState } from '../state';
import { type Step, snapshot } from '../transact';
import { idsOf, listActivePairs } from './lookups';
import { addRecord, readClockMs } from './planRecords';
import { canvasesOf, placedCabinetIds } from './settleTopology';

/**
 * Plans count in per cent and cabinets in thousandths, so a wish of 30 becomes a ratio of 300. The
 * factor 10 in end is the same conversion.
 */
const BRIGHTNESS_SCALE = 1000;

/** The wish of a plan that cannot say what it wants. It is recorded once, like any other wish. */
const NOTHING = -1;

/** Carries out the plans of a device, by its own clock. This is to be called every second. */
export function runPlans(step: Step, sn: string): void {
  const device = step.getDevice(sn);
  const { planList, planRuns, baseInfo } = device;
  if (!baseInfo.online) return;
  // A busy device waits until it is free. A correction may take hours, so then the record says why nothing happened.
  const isCorrecting = baseInfo.status === DeviceBusinessState.isCorrectionCoefficient;
  // Returning here leaves planRuns as it is, so a plan whose time passes meanwhile is ended by the
  // first call after the device is free.
  if (DEVICE_BLOCKING_STATES.includes(baseInfo.status) && !isCorrecting) return;
  const now = toDeviceTime(readClockMs(step, device), device.clockInfo.zone);

  // All wishes are found before anything changes, so the order of the plans in the list has no
  // influence on them.
  const wishes = planList.map((draft) => {
    const plan = snapshot(draft);
    return { plan, wish: isActing(plan, now) ? findWish(device, plan) : undefined };
  });
  // Plans that are over end first, or the next one would take their brightness for that of the wall without plans.
  for (const plan of Object.values(planRuns).map((run) => snapshot(run.plan))) {
    const current = wishes.find((one) => one.plan.id === plan.id);
    // A run is over when its plan was deleted, has no wish now, or was moved to another target. A
    // moved plan ends with its old version here and starts anew in the next loop.
    const isOver = !current || current.wish === undefined || !hasSameTarget(current.plan, plan);
    // A held plan that is still in the list keeps its run until the stop is lifted. A deleted one
    // ends at once.
    if (isOver && !(current && isHeld(device, plan))) end(step, device, plan);
  }
  for (const { plan, wish } of wishes) {
    const run = planRuns[plan.id];
    // A wish that is already noted is not carried out again. So a wall that somebody changes by
    // hand during a plan is not dimmed back a second later.
    if (wish === undefined || run?.wish === wish || isHeld(device, plan)) continue;
    // Only the first wish of a run reads the former brightness. When a sensor moves the wish from
    // 55 to 50, reading it again would note 55 per cent as the state without plans.
    planRuns[plan.id] = { before: run ? run.before : readBrightness(device, plan), plan, wish };
    if (plan.relayStrategy) switchLater(step, device, plan, wish);
    else dim(step, device, plan, wish, isCorrecting);
  }
}

/** Whether two versions of a plan have the same part of the wall, or the same channel. */
const hasSameTarget = (a: SchedulePlan, b: SchedulePlan) =>
  a.screenId === b.screenId &&
  a.brightnessStrategy?.subScreenId === b.brightnessStrategy?.subScreenId &&
  a.relayStrategy?.multiCardId === b.relayStrategy?.multiCardId &&
  a.relayStrategy?.channelIndex === b.relayStrategy?.channelIndex;

function isActing(plan: SchedulePlan, now: Date): boolean {
  // The Date from toDeviceTime is shifted so that its milliseconds count in local time. The rest
  // after whole days is thus the time of day on the wall clock.
  const second = (now.getTime() % DAY_MS) / 1000;
  const isNow = getPlanTimeRanges(plan).some(({ startTime, endTime }) => {
    const end = toSeconds(endTime);
    // An end is exclusive, so plans that meet at 21:00 do not overlap. An end at LAST_SECOND is
    // the exception and lasts until the date changes, or the wall would light up for the last
    // second of the day.
    return toSeconds(startTime) <= second && (second < end || end === LAST_SECOND);
  });
  return isNow && actsOn(plan, Math.floor(now.getTime() / DAY_MS));
}

/** Whether an emergency stop holds the plan back, until the relays are restored. */
const isHeld = ({ commonPlanAttr }: DeviceState, { screenId, relayStrategy }: SchedulePlan) =>
  relayStrategy !== undefined && commonPlanAttr[screenId]?.relay.adjustMode === RelayMode.stopped;

function findWish(device: DeviceState, plan: SchedulePlan): number | undefined {
  const { brightnessStrategy: light, relayStrategy: relay } = plan;
  if (light) {
    if (light.adjustMode !== BrightnessAdjustMode.lightProbe) return light.brightness ?? 0;
    const sensor = findSensor(device, plan);
    if (!sensor) return NOTHING;
    const { failedBrightnessInfo: fallback } = sensor.table;
    // A failed sensor still gives a wish if its table has a value for that case switched on.
    // findDoubt then marks the record.
    if (sensor.isFailed) return fallback.enable ? fallback.brightness : NOTHING;
    return readTable(sensor.table, sensor.lux);
  }
  // A plan with neither strategy never has a wish, so it never starts.
  if (!relay) return undefined;
  if (!findChannel(device, plan)) return NOTHING;
  // The time was already checked by isActing, so a timed relay simply wants to be on.
  if (relay.controlMode === RelayStrategyKind.time) return RelayChannelAction.on;
  const isHumidity = relay.controlMode === RelayStrategyKind.humidity;
  const card = device.multiCardList.find(({ multiCardId }) => multiCardId === relay.multiCardId);
  const value = isHumidity ? (card?.humidity ?? 0) : readTemperature(device, plan);
  // A value outside all ranges gives undefined, which ends the run. The relay then keeps its
  // state, and the action counts as new once a range holds the value again.
  return findAction((isHumidity ? relay.humidityRanges : relay.temperatureRanges) ?? [], value);
}

const findAction = (ranges: RelayRange[], value: number) =>
  ranges.find(({ min, max }) => min <= value && value <= max)?.action;

const findSensor = ({ lightSensorList }: DeviceState, { brightnessStrategy }: SchedulePlan) =>
  lightSensorList.find(({ id }) => id === (brightnessStrategy?.lightSensorId ?? id));

const findChannel = ({ multiCardList }: DeviceState, { relayStrategy }: SchedulePlan) =>
  multiCardList.find(({ multiCardId }) => multiCardId === relayStrategy?.multiCardId)?.channels[
    relayStrategy?.channelIndex ?? 0
  ];

/** The brightness for this light. Between two rows it follows the light, or stays that of the darker row. */
function readTable({ rows, adjustMode }: BrightnessTable, lux: number): number {
  // The search relies on rows that are sorted by rising light. With rows of 100 lux for 20 and
  // 1100 lux for 60, 600 lux finds the second row, the share is 0.5 and the result 40. Below the
  // first row or above the last, the brightness of that row holds, and an empty table gives 100.
  const next = rows.findIndex((row) => row.lux > lux);
  const below = rows.at(next === -1 ? -1 : Math.max(0, next - 1));
  const above = next === -1 ? below : rows[next];
  if (!below || !above) return 100;
  if (lux <= below.lux || adjustMode === PlanChartStyle.steps || above === below) return below.brightness;
  const share = (lux - below.lux) / (above.lux - below.lux);
  return Math.round((below.brightness + share * (above.brightness - below.brightness)) * 10) / 10;
}

function readTemperature(device: DeviceState, plan: SchedulePlan): number {
  const values = listCabinets(device, plan).map(({ monitor }) => monitor.temperature);
  // For a target without cabinets the maximum is -Infinity, which no range with finite limits
  // holds, while the mean is 0.
  if (plan.relayStrategy?.temperatureType === TemperatureKind.max) return Math.max(...values);
  return values.reduce((sum, value) => sum + value, 0) / (values.length || 1);
}

function dim(step: Step, device: DeviceState, plan: SchedulePlan, wish: number, isCorrecting: boolean): void {
  const flaw = isCorrecting ? PlanFailureReason.correcting : findFlaw(device, plan, wish);
  const cabinets = listCabinets(device, plan);
  // With a flaw nothing is sent, so all cabinets count as unreached.
  const unreached = flaw === undefined ? listOffline(device, plan) : cabinets;
  const ratio = Math.round((wish * BRIGHTNESS_SCALE) / 100);
  // A wall that already has the wished ratio is not dimmed again, but the record below is written
  // all the same.
  const isChange = cabinets.some(({ cabinetDisplayParam }) => cabinetDisplayParam.brightness.ratio !== ratio);
  if (flaw === undefined && isChange) {
    const offlineIds = unreached.map(({ cabinetID }) => cabinetID);
    const brightness = { ratio, ratioScale: BRIGHTNESS_SCALE, nit: ratio };
    dimScreens(step, nameTarget(device, plan) ?? [], brightness, ({ cabinetID }) => !offlineIds.includes(cabinetID));
  }
  const isOffline = flaw === undefined && unreached.length > 0;
  // The record comes after the dimming because it reads the brightness that resulted. If one of
  // four cabinets is offline and stays at 80 while the others go to 30, it says 42.5.
  addRecord(step, device, {
    origin: PlanChangeOrigin.device,
    result: flaw ?? (isOffline ? PlanFailureReason.boxOffline : findDoubt(device, plan)),
    plan,
    ...(wish !== NOTHING && { targetBrightness: wish }),
    actualBrightness: readActual(cabinets),
    ...(isOffline && { offline: listByPort(unreached) }),
    ...(flaw === undefined && unreached.length < cabinets.length && { isPartial: true }),
  });
}

function findFlaw(device: DeviceState, plan: SchedulePlan, wish: number): PlanFailureReason | undefined {
  // The target is checked first, since without it neither the sensor nor the range of the screen
  // matters.
  if (!nameTarget(device, plan)) return PlanFailureReason.subScreenNotExist;
  if (wish === NOTHING) return PlanFailureReason.lightProbeInvalid;
  const range = findScreen(device, plan.screenId)?.dynamicRange.actual;
  return range === DynamicRangeMode.HDR10 ? PlanFailureReason.hdr10EnableFailed : undefined;
}

/** Notes that the light sensor has failed. The wall then only has the brightness for such times. */
const findDoubt = (device: DeviceState, plan: SchedulePlan) =>
  plan.brightnessStrategy?.adjustMode === BrightnessAdjustMode.lightProbe && findSensor(device, plan)?.isFailed
    ? PlanFailureReason.lightProbeInvalid
    : PlanFailureReason.success;

const listByPort = (cabinets: CabinetRecord[]) =>
  [...new Set(cabinets.map(({ netportID }) => netportID))].map((port) => ({
    port,
    cabinets: cabinets.filter(({ netportID }) => netportID === port).map(({ cabinetIndex }) => cabinetIndex + 1),
  }));

/** Switches a relay after its delay, unless the plan is over by then, or wants something else. */
function switchLater(step: Step, device: DeviceState, plan: SchedulePlan, wish: number): void {
  const { sn } = device.baseInfo;
  const delayMs = 1000 * (device.commonPlanAttr[plan.screenId]?.relay.startDelay ?? 0);
  if (delayMs === 0) switchRelay(step, device, plan, wish);
  else {
    step.later(delayMs, (then) => {
      // The state is fetched again, because the plan may have changed or gone during the delay.
      const late = then.getDevice(sn);
      const run = late.planRuns[plan.id];
      // If the run is gone or has another target, off is what counts. So an on from 08:00:00 with
      // a delay of 5 seconds is dropped when the plan ends at 08:00:03, and a waiting off is
      // dropped when the same plan has started again and wants on.
      const isWanted = wish === (run && hasSameTarget(run.plan, plan) ? run.wish : RelayChannelAction.off);
      if (isWanted && !isHeld(late, plan)) switchRelay(then, late, plan, wish);
    });
  }
}

function switchRelay(step: Step, device: DeviceState, plan: SchedulePlan, wish: number): void {
  const channel = findChannel(device, plan);
  // An action to keep the state and a wish of NOTHING leave the channel alone, yet both are
  // recorded.
  if (channel && wish !== RelayChannelAction.keep && wish !== NOTHING) {
    channel.state = wish === RelayChannelAction.on ? OnOff.on : OnOff.off;
    step.report(device, DeviceReportTag.multiCardTag, device.multiCardList);
  }
  addRecord(step, device, {
    origin: PlanChangeOrigin.device,
    result: channel ? PlanFailureReason.success : PlanFailureReason.relayInvalid,
    plan,
    ...(wish !== NOTHING && { channelAction: wish }),
  });
}

/** Ends a plan. The wall gets its former brightness back, unless somebody has changed it. A timed relay goes off. */
function end(step: Step, device: DeviceState, plan: SchedulePlan): void {
  const run = device.planRuns[plan.id];
  if (!run) return;
  // The run goes before the relay is switched, because switchLater takes a missing run as the sign
  // that off is wanted.
  delete device.planRuns[plan.id];
  if (plan.relayStrategy) {
    const isTimed = plan.relayStrategy.controlMode === RelayStrategyKind.time;
    const isKept = device.planList.some(({ id }) => id === plan.id);
    // Relays of deleted plans, and of plans that follow temperature or humidity, stay as they are.
    if (isTimed && isKept) switchLater(step, device, plan, RelayChannelAction.off);
    return;
  }
  // Plans of parts of the wall go on, and give these the same former brightness back at their own end.
  const parts = Object.values(device.planRuns).filter((other) => isPartOf(other.plan, plan));
  // A part that started during this plan noted the dimmed brightness as its former one. With a
  // wish of 30 that is 300, and it is replaced by what this plan had found, such as 800.
  for (const part of parts) if (part.before?.ratio === run.wish * 10 && run.before) part.before = { ...run.before };
  const others = idsOf(parts.flatMap((part) => listCabinets(device, part.plan)));
  const isOwn = ({ cabinetID }: CabinetRecord) => !others.includes(cabinetID);
  const names = nameTarget(device, plan);
  // Only cabinets outside the running parts are compared, since the parts have a brightness of
  // their own. A run with NOTHING has the wish -1, which no average equals, so nothing is given
  // back.
  const isUntouched = Math.round(readActual(listCabinets(device, plan).filter(isOwn))) === Math.round(run.wish);
  if (names && run.before && isUntouched && run.before.ratio !== run.wish * 10) {
    dimScreens(step, names, run.before, isOwn);
  }
}

const isPartOf = (part: SchedulePlan, whole: SchedulePlan) =>
  part.screenId === whole.screenId &&
  part.brightnessStrategy?.subScreenId !== undefined &&
  whole.brightnessStrategy?.subScreenId === undefined;

/** The guids of the screen or sub-screen that the plan is for. A sub-screen that is gone has none. */
function nameTarget(device: DeviceState, { screenId, brightnessStrategy }: SchedulePlan): string[] | undefined {
  const guid = findScreen(device, screenId)?.guid;
  const subScreenId = brightnessStrategy?.subScreenId;
  if (guid === undefined) return undefined;
  if (subScreenId === undefined) return [guid];
  return device.subScreenList.some(({ id }) => id === subScreenId) ? [nameSubScreen(guid, subScreenId)] : undefined;
}

function listCabinets(device: DeviceState, { screenId, brightnessStrategy }: SchedulePlan): CabinetRecord[] {
  const part = device.subScreenList.find(({ id }) => id === brightnessStrategy?.subScreenId);
  // Without a matching sub-screen this gives all cabinets placed on the screen, even when the plan
  // names a sub-screen that is gone. dim and end therefore ask nameTarget before they change the
  // wall.
  const ids = part?.cabinetInfo.map(({ cabinetID }) => cabinetID) ?? placedCabinetIds(canvasesOf(device, screenId));
  return device.cabinetList.filter(({ cabinetID }) => ids.includes(cabinetID));
}

function listOffline(device: DeviceState, plan: SchedulePlan): CabinetRecord[] {
  const dead = device.netPortList
    .filter(({ linkState }) => linkState === LinkState.noLink)
    .map((port) => port.netportID);
  // A port without a link does not count as dead while it is the master of an active pair.
  const saved = listActivePairs(device).map(({ masterNetportId }) => masterNetportId);
  return listCabinets(device, plan).filter(({ netportID }) => dead.includes(netportID) && !saved.includes(netportID));
}

const readBrightness = (device: DeviceState, plan: SchedulePlan) => {
  const first = plan.brightnessStrategy && listCabinets(device, plan)[0];
  // The first cabinet stands for the whole target. Relay plans and targets without cabinets give
  // undefined, and then end restores nothing.
  return first && { ...first.cabinetDisplayParam.brightness };
};

/** The brightness that these cabinets have on average, in per cent. */
function readActual(cabinets: CabinetRecord[]): number {
  const ratios = cabinets.map(({ cabinetDisplayParam: { brightness } }) => brightness.ratio / brightness.ratioScale);
  // Rounds to one decimal: ratios of 0.3 and 0.8 give 1100 / 2 = 550 and so 55. No cabinets give
  // 0.
  return Math.round((1000 * ratios.reduce((sum, ratio) => sum + ratio, 0)) / (ratios.length || 1)) / 10;
}
