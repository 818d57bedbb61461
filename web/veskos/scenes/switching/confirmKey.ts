import { ownedBy } from '../../api/stores/owners';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { OnOff } from '../../foundation/enums/screen';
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

/** Waits until the devices have done what a key has asked for, and tells the operator of those that have not. */
export function confirmKey({ screenGuidList, ...switched }: SwitchedByKey): Promise<boolean> {
  const [hold, state] = readHold(switched);
  noteHold(hold, screenGuidList, state);
  const accepted = Promise.resolve({ code: ReplyCode.success, message: '', data: undefined } as const);
  return setOnScreens(screenGuidList, hold, state, accepted, reportHold(hold, state, findScreens(screenGuidList)));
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
