// Freeze and fade to black. A screen is one or the other, never both.
import { isSuccess } from '../../api/client/serviceReply';
import { postScreenFreeze, postScreenFtb } from '../../api/endpoints/screenCommands';
import { ownedBy } from '../../api/stores/owners';
import { getFtbTimeRange } from '../../device/capabilities/screenFeatures';
import { deviceManager } from '../../device/core/DeviceManager';
import { findReportUnderWay } from '../../device/reports/reportBus';
import {
  endsWithPress,
  HOLDS,
  type Hold,
  isOnAny,
  listPresentShares,
  listUnfinishedReleases,
  noteRelease,
  sendToReached,
} from '../../device/screenRules/commonState';
import { asSeen, forgetOthersHolds, type HoldChange, noteOthersHolds } from '../../device/screenRules/othersHolds';
import { OnOff } from '../../foundation/enums/screen';
import { createAtom } from '../../foundation/stores/atom';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceScreenList, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { readSeenTime } from '../../foundation/utils/readInputTime';
import { toOnOff } from '../../foundation/utils/toOnOff';
import { useEditorStore } from '../../layers/layerEditorStore';
import { releasesAtom } from '../../screens/model/releases';
import { noteCover } from './covers';
import { setOnScreens } from './setOnScreens';
import { findHoldObstacle, findTBarObstacle } from './switchObstacles';
import { getHoldTargets, guidsOf } from './switchTargets';
import { askOthersTBar } from './tbarState';
import { reportAction, type SwitchingReport } from './tellOperator';

/** Whether freeze can be released, which is possible at any time. */
export const mayUnfreeze = (screens = getHoldTargets()) => screens.some((screen) => isOnAny(screen, HOLDS.freeze));

/** What others have frozen, blacked or released since the last press for the same screens. */
export const othersHoldsAtom = ownedBy('project', createAtom<readonly HoldChange[]>('others-holds', []));

/** Makes the function that tells whether a device had a hold on for the operator whose press is at work. */
export const asPresserSaw = (hold: Hold) => asSeen(othersHoldsAtom.get(), hold, readSeenTime());

/** Gives the state into which a press brings the screens, by what its operator had seen. */
export const findNext = (screens: readonly ScreenRecord[], hold: Hold): OnOff =>
  toOnOff(!endsWithPress(screens, hold, releasesAtom.get(), asPresserSaw(hold)));

/** Freezes the screens, or releases them. While a T-bar keeps them from being frozen, it releases those that are. */
export const pressFreeze = (screens = getHoldTargets()) =>
  applyScreenFreeze(
    mayUnfreeze(screens) && findTBarObstacle(screens) ? OnOff.off : findNext(screens, 'freeze'),
    screens,
  );

export const pressBlack = (screens = getHoldTargets()) => applyScreenFtb(findNext(screens, 'black'), screens);

/** Notes what the last press was for. A key of the desk tells it late, perhaps after it is done. */
export function noteHold(hold: Hold, guids: readonly string[], state: OnOff): void {
  othersHoldsAtom.set(forgetOthersHolds(othersHoldsAtom.get(), hold, guids));
  const releases = noteRelease(releasesAtom.get(), hold, guids, state === OnOff.off);
  releasesAtom.set(listUnfinishedReleases(releases, useEditorStore.getState().screenListModel));
}

export const reportHold = (hold: Exclude<Hold, 'preview'>, state: OnOff, screens: readonly ScreenRecord[]) =>
  reportAction(state === OnOff.off && hold !== 'pgmEdit' ? (`un${hold}` as const) : hold, screens);

/** Sends a press to the devices of these screens, and waits until they have it. */
export function setHold(
  hold: Hold,
  state: OnOff,
  screens: readonly ScreenRecord[],
  report: SwitchingReport,
  send: Parameters<typeof sendToReached>[1],
): Promise<boolean> {
  noteHold(hold, guidsOf(screens), state);
  const request = sendToReached(screens, send);
  if (hold !== 'pgmEdit') noteCover(screens, state === OnOff.on ? hold : undefined, request.then(isSuccess));
  return setOnScreens(guidsOf(screens), hold, state, request, report);
}

/**
 * Freezes screens or releases them. True when the devices have done it; the operator has been told of anything else.
 */
export async function applyScreenFreeze(freeze: OnOff, screens = getHoldTargets()): Promise<boolean> {
  const asked = askOthersTBar(screens);
  if (asked) await asked;
  const report = reportHold('freeze', freeze, screens);
  if (!(freeze === OnOff.off && mayUnfreeze(screens)) && report.isBarred(() => findHoldObstacle(screens))) return false;
  return setHold('freeze', freeze, screens, report, (named) =>
    postScreenFreeze({ freeze, screenGuidList: guidsOf(screens), ...named }),
  );
}

/**
 * Gives how long a screen fades to black: in its own time, or else in that of its type. The desk's key takes the same.
 */
export const getFadeTimeMs = (screen: ScreenRecord): number =>
  listPresentShares(screen).find(({ ftb }) => ftb.time !== undefined)?.ftb.time ??
  Math.round(getFtbTimeRange(readDeviceXml(screen.sn), screen.type).defaultValue * 1000);

export async function applyScreenFtb(enable: OnOff, screens = getHoldTargets()): Promise<boolean> {
  const asked = askOthersTBar(screens);
  if (asked) await asked;
  const [first] = screens;
  const report = reportHold('black', enable, screens);
  if (report.isBarred(() => findHoldObstacle(screens)) || !first) return false;
  const ftb = { enable, time: getFadeTimeMs(first) };
  return setHold('black', enable, screens, report, (named) =>
    postScreenFtb({ ftb, screenGuidList: guidsOf(screens), ...named }),
  );
}

/**
 * Notes what somebody else freezes, blacks or releases. Who presses the same key in that moment means the same, and never
 * the opposite. Gives the function that ends it.
 */
export function followOthersHolds(): () => void {
  const last = new Map(deviceManager.getDeviceSNList().map((sn) => [sn, readDeviceScreenList(sn)]));
  return deviceManager.watchSection(DeviceStoreKey.screenList, (sn) => {
    const [before, now] = [last.get(sn) ?? [], readDeviceScreenList(sn)];
    last.set(sn, now);
    // What a small console does, or a device by itself, has no source.
    const isByOthers = ['another console', 'nobody'].includes(findReportUnderWay()?.by ?? '');
    if (isByOthers) othersHoldsAtom.set(noteOthersHolds(othersHoldsAtom.get(), before, now));
  });
}
