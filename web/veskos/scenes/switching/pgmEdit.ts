import { postScreenPgmEdit } from '../../api/endpoints/screenCommands';
import { OnOff } from '../../foundation/enums/screen';
import { noteHold, sendToReached } from './holdScreens';
import { setOnScreens } from './setOnScreens';
import { findTBarObstacle } from './switchObstacles';
import { findScreens } from './switchTargets';
import { reportAction } from './tellOperator';

/** Opens the programme of a screen for editing, or closes it. True when its devices have done so. */
export async function setScreenPgmEdit(guid: string, isOn: boolean): Promise<boolean> {
  const screens = findScreens([guid]);
  const report = reportAction('pgmEdit', screens);
  if (isOn && report.isStopped(findTBarObstacle(screens))) return false;
  const pgmEdit = isOn ? OnOff.on : OnOff.off;
  noteHold('pgmEdit', [guid], pgmEdit);
  const request = sendToReached(screens, 'pgmEdit', pgmEdit, (named) =>
    postScreenPgmEdit([{ screenGuid: guid, pgmEdit, ...named }]),
  );
  return setOnScreens([guid], (share) => share.pgmEdit === pgmEdit, request, report);
}
