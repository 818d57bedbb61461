// The one way from preview to air, for the switching block and for the desk.
import { isSuccess, type ServiceReply } from '../../api/client/serviceReply';
import { postScreenCut, requestScreenTake } from '../../api/endpoints/screenCommands';
import { readBeforeAir } from '../../device/reread/readBeforeAir';
import { REPORT_GRACE_MS } from '../../foundation/config/requestConstants';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { TakeDirection } from '../../foundation/enums/presets';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff, ScreenLoadingType } from '../../foundation/enums/screen';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { trackBusiness } from '../../foundation/logging/businessTracker';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useEditorStore } from '../../layers/layerEditorStore';
import { isChoiceUnseen, readChoice, readMeantChoice } from '../../screens/model/screenSelection';
import { isChoiceKept, PresetLoad } from '../load/PresetLoad';
import type { SwitchingAction } from './actionNotes';
import { coversSettled } from './covers';
import { findHalfSwitchObstacle, noteSwitch } from './halfSwitches';
import { buildTakeAssessInput, planTravels, tellLackingTravels } from './layerTravels';
import { noteLook } from './noteLook';
import { listScreensToChoose } from './previewAhead';
import { type SwitchKind, SwitchRun } from './SwitchRun';
import { findDeviceStateObstacle, findSwitchObstacle, findUnseenSwitch, say } from './switchObstacles';
import { devicesOf, findScreens, getSwitchTargets, guidsOf } from './switchTargets';
import { buildSwapTakeLayers, buildTakeLayers, durationOf, timedFromNow, toRegionId } from './takePictures';
import { describeAhead, describeWait, reportAction } from './tellOperator';

export interface Switch {
  action: SwitchingAction;
  kind: SwitchKind;
  durationMs: number;
  /** Whether the preview gets what was on air. */
  isSwap?: boolean;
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
    isSwap: swapEnable === OnOff.on,
    request: (screens, options) =>
      requestScreenTake(
        screens.map(({ guid }) => ({ screenGuid: guid, switchEffect, swapEnable })),
        options,
      ),
  };
  return switchSelectedScreens(take, key);
}

function toCut(direction: TakeDirection): Switch {
  const isToAir = direction === TakeDirection.PVW2PGM;
  const swap = isToAir && { swapEnable: useEditorStore.getState().enableSwap };
  return {
    action: isToAir ? 'cut' : 'match',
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

/**
 * Switches the screens that were selected at the press, with the look that the page showed then, whatever is selected
 * later. After a load into the preview that can be the screens of the preset.
 */
async function switchSelectedScreens(wanted: Switch, { switcherSn }: SwitchKey = {}): Promise<boolean> {
  const { kind, action } = wanted;
  const isToAir = action !== 'match';
  const listTargets = (guids = readChoice()) =>
    getSwitchTargets(guids).filter(({ deviceList }) => !switcherSn || deviceList.some(({ sn }) => sn === switcherSn));
  // A small console means what its switcher shows, which it may have chosen and switched itself without telling the page.
  const meansPage = switcherSn === undefined;
  const choice = meansPage ? readMeantChoice() : readChoice();
  const screens = listTargets(choice);
  const report = reportAction(action, screens);
  const isNoneMeant = meansPage && screens.length === 0 && isChoiceUnseen();
  const unseen = say('switching-out-of-date', isNoneMeant) ?? findUnseenSwitch(meansPage ? screens : []);
  if (report.isStopped(unseen)) {
    // What the operator is told to check may be an old look, which a late report has brought back.
    await readBeforeAir(devicesOf(screens), DeviceStoreKey.layerList);
    return false;
  }
  if (report.isBarred(() => findSwitchObstacle(kind, screens))) return false;

  const run = new SwitchRun(kind, report).hold([...guidsOf(screens), ...listScreensToChoose()]);
  const findLookObstacle = noteLook(run);
  const covers = !isToAir || coversSettled(run.guids);
  const endWaiting = report.waitFor(() => describeAhead(run));
  void run.outcome.then(endWaiting);
  const preparation = wanted.prepare?.();
  const isExpected = await run.comes(preparation);

  let isOutOfDate = isExpected === undefined;
  if (run.ahead.some((turn) => turn instanceof PresetLoad)) {
    isOutOfDate ||= !isChoiceKept({ choice, ahead: run.ahead });
    run.hold(guidsOf(listTargets()));
  }
  const obstacle =
    say('switching-out-of-date', isOutOfDate) ??
    say('switching-edits-unanswered', !(await covers)) ??
    (isExpected ? await findLookObstacle(meansPage) : undefined) ??
    (isToAir ? findHalfSwitchObstacle(run.guids) : undefined) ??
    say('switching-out-of-date', run.isLate);
  endWaiting();
  if (isExpected !== undefined && (await preparation) === false) run.finish(false);
  if (run.isOver) return false;
  // What has failed has told the reason already.
  if (isExpected === false) report.note('failed', { reason: formatMessage({ id: 'switching-earlier-failed' }) });
  else if (!report.isStopped(obstacle) && run.guids.length > 0) return carryOut(run, wanted);
  run.finish(false);
  return false;
}

export function carryOut(run: SwitchRun, wanted: Omit<Switch, 'kind' | 'action'>): Promise<boolean> {
  const { durationMs, request } = wanted;
  if (run.isOver) return run.outcome;
  const screens = findScreens(run.guids);
  // Loads end with the same reports. With one counter for both, neither takes the other's for its own.
  run.seq = tagSequence.next(DeviceReportTag.screenTakeTag);
  run.follow(devicesOf(screens));
  noteSwitch(run);
  const buildLayers = wanted.isSwap ? buildSwapTakeLayers : buildTakeLayers;
  const takes = screens.map((screen) => [screen.guid, buildLayers(screen.guid, devicesOf([screen]))] as const);
  const awaitDevices = (delayMs?: number) =>
    run.report?.waitFor(() => describeWait([...run.stages.keys()]), delayMs) ?? (() => {});
  let endWaiting = awaitDevices();
  void run.outcome.then(() => endWaiting());
  // The picture does not move before the service has agreed: a refused take never shows on the programme.
  run.onUnderWay = () => {
    run.checkAfter(durationMs + REPORT_GRACE_MS);
    if (durationMs === 0) return;
    endWaiting();
    endWaiting = awaitDevices(durationMs + REPORT_GRACE_MS);
    const timing = timedFromNow(durationMs);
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

  void run.outcome.then(trackBusiness('switch'));
  const abort = new AbortController();
  // A take has no time limit of its own, and would keep its connection.
  void run.outcome.then((isConfirmed) => isConfirmed || abort.abort());
  void request(screens, { seq: run.seq, signal: abort.signal }).then((reply) => noteReply(run, screens, reply));
  // The request never waits for the plan.
  const planned = Promise.all(durationMs > 0 ? planTake(screens) : []);
  return run.outcome;
}

const planTake = (screens: readonly ScreenRecord[]) =>
  devicesOf(screens).map((sn) =>
    planTravels(buildTakeAssessInput(sn, guidsOf(screens), useEditorStore.getState().layerList)),
  );

function noteReply(run: SwitchRun, screens: readonly ScreenRecord[], reply: ServiceReply): void {
  if (run.isOver) return;
  if (isSuccess(reply)) {
    run.noteUnderWay();
  } else if (reply.code === ReplyCode.failure || run.hasBegun) {
    // Without an answer, some or all of the devices may have switched all the same.
    run.checkAfter(REPORT_GRACE_MS);
  } else {
    run.report?.refuse(reply, findDeviceStateObstacle(screens));
    run.finish(false);
  }
}
