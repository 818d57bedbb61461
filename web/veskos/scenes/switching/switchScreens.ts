// The one way from preview to air, for the switching block and for the desk.
import { isEqual } from '../../../common/isEqual';
import { isSuccess, type ServiceReply } from '../../api/client/serviceReply';
import { postScreenCut, requestScreenTake } from '../../api/endpoints/screenCommands';
import { REPORT_GRACE_MS } from '../../foundation/config/requestConstants';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { TakeDirection } from '../../foundation/enums/presets';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff, ScreenLoadingType } from '../../foundation/enums/screen';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { trackBusiness } from '../../foundation/logging/businessTracker';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useEditorStore } from '../../layers/layerEditorStore';
import { followOwn } from './followOwn';
import { buildTakeAssessInput, planTravels, tellLackingTravels } from './layerTravels';
import { followSwitch, type SwitchWay } from './leftBehind';
import { isSwitchUnseen } from './othersSwitches';
import { type SwitchKind, SwitchRun } from './SwitchRun';
import { sendUntilFree } from './sendUntilFree';
import { findDeviceCulprit, findSwitchObstacle, say } from './switchObstacles';
import { canFollow, devicesOf, findScreens, getSwitchTargets, guidsOf } from './switchTargets';
import { listTurns } from './Turn';
import { buildSwapTakeLayers, buildTakeLayers, durationOf, timedFromNow, toRegionId } from './takePictures';
import { askOthersTBar } from './tbarState';
import { describeAhead, describeWait, reportAction } from './tellOperator';

export interface Switch {
  action: 'cut' | 'take' | 'match';
  kind: SwitchKind;
  durationMs: number;
  way: SwitchWay;
  /** Does what the switch has to follow. False when that was not done, of which the operator knows. */
  prepare?(): Promise<boolean>;
  request(screens: ScreenRecord[], options: { seq: number; signal: AbortSignal }): Promise<ServiceReply>;
}

/** Which screens a key of the desk means. */
export interface SwitchKey {
  /** The switcher of a small console, whose screens alone are meant. */
  switcherSn?: string;
}

/**
 * Cuts the selected screens. This and the functions below give true when all devices have confirmed. The operator has
 * been told of anything else.
 */
export const cutScreens = (key?: SwitchKey) => switchSelectedScreens(toCut(TakeDirection.PVW2PGM), key);

export const matchProgramme = (key?: SwitchKey) => switchSelectedScreens(toCut(TakeDirection.PGM2PVW), key);

export const takeWithProjectEffect = (key?: SwitchKey) => takeAfter(undefined, key);

/** Takes the selected screens, with the look that they show now, once something else is done. */
export function takeAfter(prepare?: Switch['prepare'], key?: SwitchKey): Promise<boolean> {
  const { switchEffect, enableSwap: swapEnable } = useEditorStore.getState();
  const take: Switch = {
    action: 'take',
    kind: ScreenLoadingType.take,
    prepare,
    durationMs: durationOf(switchEffect),
    way: toWay(swapEnable),
    request: (screens, options) =>
      requestScreenTake(
        screens.map(({ guid }) => ({ screenGuid: guid, switchEffect, swapEnable })),
        options,
      ),
  };
  return switchSelectedScreens(take, key);
}

/** Whether the preview gets what was on air, or keeps its look. */
export const toWay = (swapEnable: OnOff): SwitchWay => (swapEnable === OnOff.on ? 'swap' : 'copy');

function toCut(direction: TakeDirection): Switch {
  const isToAir = direction === TakeDirection.PVW2PGM;
  const { enableSwap } = useEditorStore.getState();
  const swap = isToAir && { swapEnable: enableSwap };
  return {
    action: isToAir ? 'cut' : 'match',
    way: isToAir ? toWay(enableSwap) : 'match',
    kind: ScreenLoadingType.cut,
    durationMs: 0,
    request: (screens, options) =>
      postScreenCut(
        screens.map(({ guid, screenId, name }) => ({
          screenGuid: guid,
          screenId,
          screenName: name,
          direction,
          ...swap,
        })),
        options,
      ),
  };
}

/** Switches the screens that are selected at the press, whatever is selected later. */
async function switchSelectedScreens(wanted: Switch, { switcherSn }: SwitchKey = {}): Promise<boolean> {
  const { kind, action } = wanted;
  const screens = getSwitchTargets().filter(
    ({ deviceList }) => !switcherSn || deviceList.some(({ sn }) => sn === switcherSn),
  );
  const guids = guidsOf(screens);
  // While a press waits, the same key again is the same press, unless it follows another one for these screens.
  const last = listTurns().findLast((turn) => turn.isOwn && turn.guids.some((guid) => guids.includes(guid)));
  if (last instanceof SwitchRun && last.isWaiting && last.action === action && isEqual(last.guids, guids))
    return last.outcome;
  const asked = askOthersTBar(screens);
  if (asked) await asked;
  const report = reportAction(action, screens);
  if (report.isBarred(() => findSwitchObstacle(action, screens))) return false;

  const run = new SwitchRun(kind, report, action).hold(guids);
  const preparation = wanted.prepare?.();
  const late = followOwn(run, { isToAir: action !== 'match', work: preparation });
  const endWaiting = late && report.waitFor(() => describeAhead(run));
  if (endWaiting) void run.outcome.then(endWaiting);
  const obstacle = late && (await late);
  endWaiting?.();
  // What has failed has told the reason already.
  if (obstacle === 'switching-earlier-failed') report.note('failed', { reason: say(obstacle) });
  else if (!run.isOver && !report.isStopped(obstacle && say(obstacle)) && (!preparation || (await preparation)))
    return carryOut(run, wanted);
  run.finish(false);
  return false;
}

/** Says what a switch waits for: devices that are busy, or that owe an answer. */
const describeDelay = (run: SwitchRun, screens: readonly ScreenRecord[]) =>
  (run.isWaiting && findDeviceCulprit(screens, true)) || describeWait(run.listUnanswered());

export function carryOut(run: SwitchRun, wanted: Omit<Switch, 'kind' | 'action'>): Promise<boolean> {
  const { durationMs, request } = wanted;
  if (run.isOver) return run.outcome;
  const screens = findScreens(run.guids);
  // Loads end with the same reports. With one counter for both, neither takes the other's for its own.
  run.seq = tagSequence.next(DeviceReportTag.screenTakeTag);
  void run.outcome.then(trackBusiness('switch'));
  const abort = new AbortController();
  // It leaves first, since all that the page notes and draws takes longer.
  const answer = sendUntilFree(run, () => request(screens, { seq: run.seq, signal: abort.signal }), {
    isMeant: () => isExpected(run),
    mustBeDone: run.action === 'tbar',
  });
  const snList = devicesOf(screens);
  const present = snList.filter(canFollow);
  run.follow(present.length > 0 ? present : snList, durationMs);
  const buildLayers = wanted.way === 'swap' ? buildSwapTakeLayers : buildTakeLayers;
  const awaitDevices = (delayMs?: number) =>
    run.report?.waitFor(() => run.isRunning && describeDelay(run, screens), delayMs) ?? (() => {});
  let endWaiting = awaitDevices();
  void run.outcome.then(() => endWaiting());
  // The picture does not move before the service has agreed: a refused take never shows on the programme.
  run.onUnderWay = () => {
    run.checkAfter(durationMs + REPORT_GRACE_MS);
    if (durationMs === 0) return;
    endWaiting();
    endWaiting = awaitDevices(durationMs + REPORT_GRACE_MS);
    const timing = timedFromNow(durationMs);
    const takes = screens.map((screen) => [screen.guid, buildLayers(screen.guid, devicesOf([screen]))] as const);
    run.report?.note('working', { durationMs });
    void planned.then((plans) => {
      if (run.isOver) return;
      const travels = plans
        .flatMap((plan) => plan.travels)
        .map((travel) => ({ ...travel, toId: toRegionId(travel.toId, RegionFlag.PGM) }));
      for (const [guid, layers] of takes) run.pictures.show(guid, { ...layers, travels, timing });
      tellLackingTravels(plans);
    });
  };

  followSwitch(run, screens, wanted.way);
  // A take has no time limit of its own, and would keep its connection.
  void run.outcome.then((isConfirmed) => isConfirmed || abort.abort());
  void answer.then((reply) => noteReply(run, screens, reply));
  const planned = Promise.all(durationMs > 0 ? planTake(screens) : []);
  return run.outcome;
}

/**
 * Whether a switch that a device has refused is still expected: not long after its press, nor when others have switched the
 * same screens. A T-bar that has come to its end goes on, since the programme would stay half mixed.
 */
const isExpected = (run: SwitchRun) =>
  !run.isOver && (run.action === 'tbar' || (!run.hasBegun && !run.isLate && !isOvertaken(run)));

const isOvertaken = ({ action, guids, pressedAtMs }: SwitchRun) =>
  action !== 'match' && isSwitchUnseen(guids, pressedAtMs);

const planTake = (screens: readonly ScreenRecord[]) =>
  devicesOf(screens).map((sn) =>
    planTravels(buildTakeAssessInput(sn, guidsOf(screens), useEditorStore.getState().layerList)),
  );

function noteReply(run: SwitchRun, screens: readonly ScreenRecord[], reply: ServiceReply): void {
  if (run.isOver) return;
  if (isSuccess(reply)) {
    // A fade has to end before the next switch, a cut is done.
    if (run.kind === ScreenLoadingType.cut) run.noteTaken();
    run.noteUnderWay();
  } else if (reply.code === ReplyCode.failure || run.hasBegun) {
    // Without an answer, some or all of the devices may have switched all the same.
    run.checkAfter(REPORT_GRACE_MS);
  } else {
    run.report?.refuse(reply, say('switching-look-changed', isOvertaken(run)) ?? findDeviceCulprit(screens, true));
    run.finish(false);
  }
}
