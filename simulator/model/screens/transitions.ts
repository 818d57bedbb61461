import { DeviceBusinessState, DeviceWorkMode } from '../../../web/veskos/foundation/enums/device';
import { RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { SwitchEffectType, TakeDirection, TakeReportStatus } from '../../../web/veskos/foundation/enums/presets';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { SwitchEffect } from '../../../web/veskos/foundation/types/preset';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import { forgetLayerKeys } from '../desk/forgetLayerKeys';
import { requireFree, workFor } from '../deviceStatus';
import { listRegions } from '../layers/findLayers';
import { reportLayerList, reportScreenResources } from '../layers/layerReports';
import { copyRegionLayers, swapRegionLayers } from '../layers/regionLayers';
import { findShownPreset, reportShownPresets, showPreset } from '../presets/shownPresets';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { entryFor, findScreen, getWritableShares } from './lookups';
import { reportScreens } from './screenRecords';

export interface Transition {
  screenGuid: string;
  /** The direction of the transition. Without it, the preview goes to the programme. */
  direction?: TakeDirection;
  /** Whether preview and programme are exchanged. Without this or an effect, the device's own settings hold. */
  swapEnable?: number | boolean;
  switchEffect?: SwitchEffect;
}

const { PGM, PVW } = RegionFlag;

const TBAR_END = 100;
const AT_ONCE = { type: SwitchEffectType.CUT, time: 0 };

/** Whether a screen has a preview. A device that is no switcher draws straight into the programme. */
export const hasPreview = ({ baseInfo }: DeviceState, screen: DeviceScreenInfo) =>
  baseInfo.mode?.workMode === DeviceWorkMode.switch && listRegions(screen).includes(PVW);

export const durationOf = ({ type, time }: SwitchEffect) => (type === SwitchEffectType.CUT ? 0 : time);

export function cut(step: Step, transitions: Transition[]): void {
  for (const { device, moves } of planMoves(step, transitions)) {
    for (const { screen, transition } of moves) exchange(device, screen, transition);
    const screens = moves.map(({ screen }) => screen);
    forgetLayerKeys(step.state, device, ({ screenGuid }) => screens.some(({ guid }) => guid === screenGuid));
    reportScreens(step, device, DeviceReportTag.vexhubLayerCutTag, screens, () => ({}));
    reportOutcome(step, device);
  }
}

/** Takes screens to air. Layers change places at the end of the effect, and the slowest screen keeps a device busy. */
export function take(step: Step, transitions: Transition[]): void {
  for (const { device, moves } of planMoves(step, transitions)) {
    const { sn } = device.baseInfo;
    const guids = moves.map(({ screen }) => screen.guid);
    const planned = moves.map(({ screen, transition }) => ({ screenId: screen.screenId, transition }));
    const effects = moves.map(({ transition }) => transition.switchEffect ?? device.switchEffectInfo);
    const durationMs = Math.max(...effects.map(durationOf));

    reportTake(step, device, TakeReportStatus.Start, guids);
    const finish = (then: Step, held: DeviceState) => {
      for (const { screenId, transition } of planned) {
        const screen = findScreen(held, screenId);
        if (screen) exchange(held, screen, transition);
      }
      reportTake(then, held, TakeReportStatus.End, guids);
    };
    const screenIds = planned.map(({ screenId }) => screenId);
    workFor(step, device, DeviceBusinessState.isTake, durationMs, finish, [], screenIds);
    step.later(durationMs, (then) => reportOutcome(then, then.getDevice(sn)));
  }
}

/** Moves screens by the T-bar. At its end this completes the take, without an effect: the hand has done the fading. */
export function moveTbars(step: Step, transitions: (Transition & { percent: number })[]): void {
  const underWay = transitions.filter(({ percent }) => percent < TBAR_END);
  for (const { moves } of planMoves(step, underWay)) {
    for (const { screen, transition } of moves) screen.tbar.percent = transition.percent;
  }
  const arrived = transitions.filter(({ percent }) => percent === TBAR_END);
  take(
    step,
    arrived.map((entry) => ({ ...entry, switchEffect: AT_ONCE })),
  );
}

export function reportTake(step: Step, device: DeviceState, status: TakeReportStatus, screenGuids: string[]): void {
  step.report(device, DeviceReportTag.screenTakeTag, {
    sn: device.baseInfo.sn,
    seq: step.cause.seq,
    status,
    screenGuids,
  });
}

/** Plans the takes of each device that can switch. */
export function planMoves<Entry extends Transition>({ state }: Step, transitions: Entry[]) {
  const guidOf = ({ screenGuid }: Entry) => screenGuid;
  return getWritableShares(state, transitions.map(guidOf)).map(({ device, screens }) => ({
    device: requireFree(
      device,
      screens.map(({ screenId }) => screenId),
    ),
    moves: screens.map((screen) => {
      if (!hasPreview(device, screen)) refuse(`screen ${screen.guid} has no preview`);
      return { screen, transition: entryFor(state, screen, transitions, guidOf) };
    }),
  }));
}

function exchange(device: DeviceState, screen: DeviceScreenInfo, { direction, swapEnable }: Transition): void {
  const { screenId } = screen;
  const [from, to] = direction === TakeDirection.PGM2PVW ? [PGM, PVW] : [PVW, PGM];
  const [coming, going] = [from, to].map((region) => findShownPreset(device, screenId, region));
  showPreset(device, screenId, to, coming);
  if (to === PGM && (swapEnable ?? device.swapData.enable)) {
    swapRegionLayers(device, screen);
    showPreset(device, screenId, from, going);
  } else {
    copyRegionLayers(device, screen, from, to);
  }
  screen.tbar.percent = 0;
}

function reportOutcome(step: Step, device: DeviceState): void {
  reportLayerList(step, device);
  reportShownPresets(step, device);
  reportScreenResources(step, device);
}
