// Freeze and fade to black. A screen is one or the other, never both.
import { postScreenFreeze, postScreenFtb } from '../../api/endpoints/screenCommands';
import { atEnd } from '../../api/stores/owners';
import { getFtbTimeRange } from '../../device/capabilities/screenFeatures';
import {
  endsWithPress,
  isOnAny,
  listPresentShares,
  listUnfinishedReleases,
  noteRelease,
  readLight,
} from '../../device/screenRules/commonState';
import { OnOff } from '../../foundation/enums/screen';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { screenFuncStatusStore } from '../../foundation/stores/screenFuncStatusStore';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { toOnOff } from '../../foundation/utils/toOnOff';
import { useEditorStore } from '../../layers/layerEditorStore';
import { setOnScreens } from './setOnScreens';
import { findHoldObstacle } from './switchObstacles';
import { getHoldTargets, guidsOf } from './switchTargets';
import { reportAction } from './tellOperator';

/** Whether freeze can be released, which is possible at any time. */
export const mayUnfreeze = (screens = getHoldTargets()) => screens.some((screen) => isOnAny(screen, isFrozen));

const isFrozen = ({ freeze }: DeviceScreenInfo) => freeze === OnOff.on;
const isBlack = ({ ftb }: DeviceScreenInfo) => ftb.enable === OnOff.on;

/** How many of these screens, and of their devices, have freeze and black on. */
export const readHoldLights = (screens: readonly ScreenRecord[]) => ({
  frzStatus: readLight(screens, isFrozen),
  ftbStatus: readLight(screens, isBlack),
});

/** Gives the state into which a press brings the screens. While a device takes no commands, freeze is only released. */
const findNext = (screens: readonly ScreenRecord[], isOn: (share: DeviceScreenInfo) => boolean): OnOff =>
  toOnOff(!endsWithPress(screens, isOn, screenFuncStatusStore.getState().releasedScreens));

export const pressFreeze = (screens = getHoldTargets()) =>
  applyScreenFreeze(findHoldObstacle(screens) ? OnOff.off : findNext(screens, isFrozen), screens);

export const pressBlack = (screens = getHoldTargets()) => applyScreenFtb(findNext(screens, isBlack), screens);

atEnd('project', () => screenFuncStatusStore.setState({ releasedScreens: [] }));

/** Notes what the last press of freeze or black was for. A key of the desk tells it late, perhaps after it is done. */
export const noteHold = (guids: readonly string[], state: OnOff) =>
  screenFuncStatusStore.setState(({ releasedScreens }) => ({
    releasedScreens: listUnfinishedReleases(
      noteRelease(releasedScreens, guids, state === OnOff.off),
      useEditorStore.getState().screenListModel,
    ),
  }));

/**
 * Freezes screens or releases them. True when the devices have done it; the operator has been told of anything else.
 */
export async function applyScreenFreeze(freeze: OnOff, screens = getHoldTargets()): Promise<boolean> {
  const report = reportAction(freeze === OnOff.on ? 'freeze' : 'unfreeze', screens);
  if (!(freeze === OnOff.off && mayUnfreeze(screens)) && report.isStopped(findHoldObstacle(screens))) return false;
  const screenGuidList = guidsOf(screens);
  noteHold(screenGuidList, freeze);
  const request = postScreenFreeze({ freeze, screenGuidList });
  return setOnScreens(screenGuidList, (share) => share.freeze === freeze, request, report);
}

/**
 * Gives how long a screen fades to black: in its own time, or else in that of its type. The desk's key takes the same.
 */
export const getFadeTimeMs = (screen: ScreenRecord): number =>
  listPresentShares(screen).find(({ ftb }) => ftb.time !== undefined)?.ftb.time ??
  Math.round(getFtbTimeRange(readDeviceXml(screen.sn), screen.type).defaultValue * 1000);

export async function applyScreenFtb(enable: OnOff, screens = getHoldTargets()): Promise<boolean> {
  const [first] = screens;
  const report = reportAction(enable === OnOff.on ? 'black' : 'unblack', screens);
  if (report.isStopped(findHoldObstacle(screens)) || !first) return false;
  const screenGuidList = guidsOf(screens);
  noteHold(screenGuidList, enable);
  const request = postScreenFtb({ ftb: { enable, time: getFadeTimeMs(first) }, screenGuidList });
  return setOnScreens(screenGuidList, (share) => share.ftb.enable === enable, request, report);
}
