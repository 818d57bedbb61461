import { postScreenPgmEdit } from '../../api/endpoints/screenCommands';
import { isOnAny, listAlive } from '../../device/screenRules/commonState';
import { toOnOff } from '../../foundation/utils/toOnOff';
import { asPresserSaw, reportHold, setHold } from './holdScreens';
import { findTBarObstacle } from './switchObstacles';
import { findScreens } from './switchTargets';
import { askOthersTBar } from './tbarState';

/** Opens the programme of a screen for editing, or closes it. True when its devices have done so. */
export const setScreenPgmEdit = (guid: string, isOn: boolean) => setPgmEdit([guid], isOn);

async function setPgmEdit(guids: readonly string[], isOn: boolean): Promise<boolean> {
  const screens = findScreens(guids);
  const asked = isOn && askOthersTBar(screens);
  if (asked) await asked;
  const pgmEdit = toOnOff(isOn);
  const report = reportHold('pgmEdit', pgmEdit, screens);
  if (isOn && report.isBarred(() => findTBarObstacle(screens))) return false;
  return setHold('pgmEdit', pgmEdit, screens, report, (named) =>
    postScreenPgmEdit(guids.map((screenGuid) => ({ screenGuid, pgmEdit, ...named }))),
  );
}

/** Closes the programmes of screens where their operator saw each open on any device, and opens them otherwise. */
export const pressPgmEdit = (...guids: readonly string[]) =>
  setPgmEdit(guids, !listAlive(findScreens(guids)).every((screen) => isOnAny(screen, asPresserSaw('pgmEdit'))));
