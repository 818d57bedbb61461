import { postScreenPgmEdit } from '../../api/endpoints/screenCommands';
import { OnOff } from '../../foundation/enums/screen';
import { setOnScreens } from './setOnScreens';
import { findTBarObstacle } from './switchObstacles';
import { tellObstacle } from './tellOperator';

/** Opens the programme of a screen for editing, or closes it. True when its devices have done so. */
export async function setScreenPgmEdit(guid: string, isOn: boolean): Promise<boolean> {
  if (isOn && tellObstacle(findTBarObstacle())) return false;
  const pgmEdit = isOn ? OnOff.on : OnOff.off;
  return setOnScreens([guid], (share) => share.pgmEdit === pgmEdit, postScreenPgmEdit([{ screenGuid: guid, pgmEdit }]));
}
