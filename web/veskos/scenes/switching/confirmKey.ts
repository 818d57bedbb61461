import { ownedBy } from '../../api/stores/owners';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { OnOff } from '../../foundation/enums/screen';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import type { SwitchingAction } from './actionNotes';
import { noteHold } from './holdScreens';
import { setOnScreens } from './setOnScreens';
import { findScreens } from './switchTargets';
import { reportAction } from './tellOperator';

/** What a key of the desk has switched on screens. The service has accepted it for their devices that are there. */
export interface SwitchedByKey {
  screenGuidList: readonly string[];
  freeze?: OnOff;
  ftb?: { enable: OnOff };
  pgmEdit?: OnOff;
}

let pressCount = 0;

/** The last press for each screen. Freeze and black end each other, and programme edit stands by itself. */
const newestPresses = ownedBy('project', new Map<string, number>());

/**
 * Waits until the devices have done what a key has asked for, and tells the operator of those that have not. A key that
 * was pressed for the same screen since may have switched it back, and then counts.
 */
export function confirmKey({ screenGuidList, ...switched }: SwitchedByKey): Promise<boolean> {
  const { freeze, ftb, pgmEdit } = switched;
  const screens = findScreens(screenGuidList);
  const press = ++pressCount;
  const nameOf = (guid: string) => `${pgmEdit === undefined ? 'hold' : 'edit'} ${guid}`;
  for (const { guid } of screens) newestPresses.set(nameOf(guid), press);
  const isOvertaken = ({ guid }: DeviceScreenInfo) => newestPresses.get(nameOf(guid)) !== press;
  const isDone = (share: DeviceScreenInfo) =>
    (freeze ?? share.freeze) === share.freeze &&
    (ftb?.enable ?? share.ftb.enable) === share.ftb.enable &&
    (pgmEdit ?? share.pgmEdit) === share.pgmEdit;
  const states = { freeze, black: ftb?.enable, pgmEdit };
  for (const hold of ['freeze', 'black', 'pgmEdit'] as const) {
    const state = states[hold];
    if (state !== undefined) noteHold(hold, screenGuidList, state);
  }
  const accepted = Promise.resolve({ code: ReplyCode.success, message: '', data: undefined } as const);
  const report = reportAction(nameAction(switched), screens);
  return setOnScreens(screenGuidList, (share) => isOvertaken(share) || isDone(share), accepted, report);
}

function nameAction({ freeze, ftb }: Omit<SwitchedByKey, 'screenGuidList'>): SwitchingAction {
  if (freeze !== undefined) return freeze === OnOff.on ? 'freeze' : 'unfreeze';
  if (ftb) return ftb.enable === OnOff.on ? 'black' : 'unblack';
  return 'pgmEdit';
}
