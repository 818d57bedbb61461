import { ownedBy } from '../../api/stores/owners';
import { HOLDS } from '../../device/screenRules/commonState';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { OnOff } from '../../foundation/enums/screen';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import { toOnOff } from '../../foundation/utils/toOnOff';
import type { CoverKeyPress } from '../../worker/protocol';
import { noteCover } from './covers';
import { noteHold, reportHold } from './holdScreens';
import { setOnScreens } from './setOnScreens';
import { findScreens } from './switchTargets';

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
  const [hold, state] = readHold(switched);
  const screens = findScreens(screenGuidList);
  const press = ++pressCount;
  const nameOf = (guid: string) => `${hold === 'pgmEdit' ? 'edit' : 'hold'} ${guid}`;
  for (const { guid } of screens) newestPresses.set(nameOf(guid), press);
  const isOvertaken = ({ guid }: DeviceScreenInfo) => newestPresses.get(nameOf(guid)) !== press;
  const isDone = (share: DeviceScreenInfo) => isOvertaken(share) || toOnOff(HOLDS[hold](share)) === state;
  noteHold(hold, screenGuidList, state);
  const accepted = Promise.resolve({ code: ReplyCode.success, message: '', data: undefined } as const);
  return setOnScreens(screenGuidList, isDone, accepted, reportHold(hold, state, screens));
}

/** The keys for freeze and black that are not answered yet. */
const coverKeys = ownedBy('project', new Map<string, (isTaken: boolean) => void>());

/** Has what goes on air wait for a key for freeze or black, as it does for a press on the page. */
export function followCoverKey({ press, guids, hold, isTaken }: CoverKeyPress): void {
  if (isTaken === undefined) {
    noteCover(findScreens(guids), hold, new Promise((resolve) => coverKeys.set(press, resolve)));
  } else {
    coverKeys.get(press)?.(isTaken);
    coverKeys.delete(press);
  }
}

/** A key switches one of the three. */
function readHold({ freeze, ftb, pgmEdit = OnOff.off }: Omit<SwitchedByKey, 'screenGuidList'>) {
  if (freeze !== undefined) return ['freeze', freeze] as const;
  return ftb ? (['black', ftb.enable] as const) : (['pgmEdit', pgmEdit] as const);
}
