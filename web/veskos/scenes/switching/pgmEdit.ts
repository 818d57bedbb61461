import { postScreenPgmEdit } from '../../api/endpoints/screenCommands';
import { toOnOff } from '../../foundation/utils/toOnOff';
import { reportHold, setHold } from './holdScreens';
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
