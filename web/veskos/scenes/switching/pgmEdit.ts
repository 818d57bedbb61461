import { postScreenPgmEdit } from '../../api/endpoints/screenCommands';
import { isOnAny } from '../../device/screenRules/commonState';
import { toOnOff } from '../../foundation/utils/toOnOff';
import { asPresserSaw, reportHold, setHold } from './holdScreens';
import { findTBarObstacle } from './switchObstacles';
import { findScreens } from './switchTargets';

/** Opens the programme of a screen for editing, or closes it. True when its devices have done so. */
export async function setScreenPgmEdit(guid: string, isOn: boolean): Promise<boolean> {
  const screens = findScreens([guid]);
  const pgmEdit = toOnOff(isOn);
  const report = reportHold('pgmEdit', pgmEdit, screens);
  if (isOn && report.isBarred(() => findTBarObstacle(screens))) return false;
  return setHold('pgmEdit', pgmEdit, screens, report, (named) =>
    postScreenPgmEdit([{ screenGuid: guid, pgmEdit, ...named }]),
  );
}

/** Closes the programme of a screen where its operator saw it open on any device, and opens it otherwise. */
export const pressPgmEdit = (guid: string) =>
  setScreenPgmEdit(guid, !findScreens([guid]).some((screen) => isOnAny(screen, asPresserSaw('pgmEdit'))));
