// The one way from preview to air, for the switching block and for the desk.
import { isSuccess, type ServiceReply } from '../../api/client/serviceReply';
import { postScreenCut, requestScreenTake } from '../../api/endpoints/screenCommands';
import { getScreenLayers } from '../../device/layerRules/layerLookup';
import { isStillTrue } from '../../device/reread/isStillTrue';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { TakeDirection } from '../../foundation/enums/presets';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { trackBusiness } from '../../foundation/logging/businessTracker';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { layerEditsSettled } from '../../layers/actions/editsUnderWay';
import { useEditorStore } from '../../layers/layerEditorStore';
import { identifyLayer } from '../../layers/lookups/identifyLayer';
import { SwitchRun, switchRuns } from './SwitchRun';
import type { SwitchKind } from './screenBlocks';
import { REPORT_GRACE_MS } from './setOnScreens';
import { findDeviceStateObstacle, findReadinessObstacle, findSwitchObstacle, say } from './switchObstacles';
import { devicesOf, findScreens, getSwitchTargets, guidsOf } from './switchTargets';
import { buildTakeLayers, durationOf, timedFromNow } from './takePictures';
import { tellObstacle, tellServiceRefusal } from './tellOperator';

export interface Switch {
  kind: SwitchKind;
  durationMs: number;
  request(screens: ScreenRecord[], options: { seq: number; signal: AbortSignal }): Promise<ServiceReply>;
}

/** These three are true when all devices have confirmed. The operator has been told of anything else. */
export const cutScreens = () => switchSelectedScreens(toCut(TakeDirection.PVW2PGM));

export const matchProgramme = () => switchSelectedScreens(toCut(TakeDirection.PGM2PVW));

export function takeWithProjectEffect(): Promise<boolean> {
  const { switchEffect, enableSwap: swapEnable } = useEditorStore.getState();
  return switchSelectedScreens({
    kind: ScreenLoadingType.take,
    durationMs: durationOf(switchEffect),
    request: (screens, options) =>
      requestScreenTake(
        screens.map(({ guid }) => ({ screenGuid: guid, switchEffect, swapEnable })),
        options,
      ),
  });
}

function toCut(direction: TakeDirection): Switch {
  const swap = direction === TakeDirection.PVW2PGM && { swapEnable: useEditorStore.getState().enableSwap };
  return {
    kind: ScreenLoadingType.cut,
    durationMs: 0,
    request: (screens, options) =>
      postScreenCut(
        screens.map(({ guid, screenId, general }) => ({
          screenGuid: guid,
          screenId,
          screenName: general.name,
          direction,
          ...swap,
        })),
        options,
      ),
  };
}

/** It switches the screens that were selected at the press, whatever is selected later. */
async function switchSelectedScreens(wanted: Switch): Promise<boolean> {
  if (tellObstacle(findSwitchObstacle(wanted.kind))) return false;
  const run = openRun(wanted.kind, getSwitchTargets());
  if (await mayGoOnAfterEdits([...run.guids])) return carryOut(run, wanted);
  run.finish(false);
  return false;
}

/** What goes on air must be what the operator sees in the preview, so the last edits have to be on the devices. */
export async function mayGoOnAfterEdits(guids: readonly string[]): Promise<boolean> {
  const areSettled = await layerEditsSettled();
  const isAsSeen = areSettled && (await isPreviewAsSeen(guids));
  const screens = findScreens(guids);
  const obstacle =
    say('switching-edits-unanswered', !areSettled) ??
    say('switching-preview-changed', !isAsSeen) ??
    findReadinessObstacle(screens);
  return screens.length > 0 && !tellObstacle(obstacle);
}

/** A late report may have left an old look in the preview. A layer that only moves does not stop the switch. */
async function isPreviewAsSeen(guids: readonly string[]): Promise<boolean> {
  // After several cuts in a row the operator expects another preview than the one that is still shown.
  if ([...switchRuns].filter((run) => run.kind === ScreenLoadingType.cut).length > 1) return true;
  const describe = () =>
    guids.map((guid) =>
      getScreenLayers(guid, useEditorStore.getState().layerList, [RegionFlag.PVW])
        .map((layer) => `${layer.sn} ${identifyLayer(layer)}`)
        .sort(),
    );
  return isStillTrue(devicesOf(findScreens(guids)), DeviceStoreKey.layerList, describe);
}

export function openRun(kind: SwitchKind, screens: readonly ScreenRecord[]): SwitchRun {
  // Loads end with the same reports. With one counter for both, neither takes the other's for its own.
  const run = new SwitchRun(kind, tagSequence.next(DeviceReportTag.screenTakeTag));
  run.add(guidsOf(screens), devicesOf(screens));
  return run;
}

export function carryOut(run: SwitchRun, { durationMs, request }: Omit<Switch, 'kind'>): Promise<boolean> {
  if (run.isOver) return run.outcome;
  const screens = findScreens([...run.guids]);
  const takes = screens.map((screen) => [screen.guid, buildTakeLayers(screen.guid, devicesOf([screen]))] as const);
  // The picture does not move before the service has agreed: a refused take never shows on the programme.
  run.onUnderWay = () => {
    const timing = timedFromNow(durationMs);
    if (durationMs > 0) for (const [guid, layers] of takes) run.pictures.show(guid, { ...layers, timing });
    run.checkAfter(durationMs + REPORT_GRACE_MS);
  };

  void run.outcome.then(trackBusiness('switch'));
  const abort = new AbortController();
  // A take has no time limit of its own, and would keep its connection.
  void run.outcome.then((isConfirmed) => isConfirmed || abort.abort());
  void request(screens, { seq: run.seq ?? 0, signal: abort.signal }).then((reply) => noteReply(run, screens, reply));
  return run.outcome;
}

function noteReply(run: SwitchRun, screens: readonly ScreenRecord[], reply: ServiceReply): void {
  if (run.isOver) return;
  if (isSuccess(reply)) {
    run.noteUnderWay();
  } else if (reply.code === ReplyCode.failure || run.hasBegun) {
    // The devices, or some of them, may have switched all the same.
    run.checkAfter(REPORT_GRACE_MS);
  } else {
    tellServiceRefusal(reply, findDeviceStateObstacle(screens));
    run.finish(false);
  }
}
