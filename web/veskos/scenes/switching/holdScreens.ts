// Freeze and fade to black. A screen is one or the other, never both.
import { postScreenFreeze, postScreenFtb } from '../../api/endpoints/screenCommands';
import { getFtbTimeRange } from '../../device/capabilities/screenFeatures';
import { OnOff } from '../../foundation/enums/screen';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { setOnScreens } from './setOnScreens';
import { findHoldObstacle } from './switchObstacles';
import { getHoldTargets, guidsOf } from './switchTargets';
import { reportAction } from './tellOperator';

/** Whether freeze can be released, which is possible at any time. */
export const mayUnfreeze = (screens = getHoldTargets()) => screens.some(({ freeze }) => freeze === OnOff.on);

/**
 * Freezes screens or releases them. True when the devices have done it; the operator has been told of anything else.
 */
export async function applyScreenFreeze(freeze: OnOff, screens = getHoldTargets()): Promise<boolean> {
  const report = reportAction(freeze === OnOff.on ? 'freeze' : 'unfreeze', screens);
  if (!(freeze === OnOff.off && mayUnfreeze(screens)) && report.isStopped(findHoldObstacle(screens))) return false;
  const screenGuidList = guidsOf(screens);
  const request = postScreenFreeze({ freeze, screenGuidList });
  return setOnScreens(screenGuidList, (share) => share.freeze === freeze, request, report);
}

/**
 * Gives how long a screen fades to black: in its own time, or else in that of its type. The desk's key takes the same.
 */
export const getFadeTimeMs = ({ ftb, sn, type }: Pick<ScreenRecord, 'ftb' | 'sn' | 'type'>): number =>
  ftb.time ?? Math.round(getFtbTimeRange(readDeviceXml(sn), type).defaultValue * 1000);

export async function applyScreenFtb(enable: OnOff, screens = getHoldTargets()): Promise<boolean> {
  const [first] = screens;
  const report = reportAction(enable === OnOff.on ? 'black' : 'unblack', screens);
  if (report.isStopped(findHoldObstacle(screens)) || !first) return false;
  const screenGuidList = guidsOf(screens);
  const request = postScreenFtb({ ftb: { enable, time: getFadeTimeMs(first) }, screenGuidList });
  return setOnScreens(screenGuidList, (share) => share.ftb.enable === enable, request, report);
}
