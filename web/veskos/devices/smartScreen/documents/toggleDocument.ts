import { createQueue } from '../../../../common/createQueue';
import { repeatChange } from '../../../api/changes/repeatChange';
import { putVideoStationFileSmartFileUpdate } from '../../../api/endpoints/videoStation';
import { changeNamed } from '../../../device/reports/listChanges';
import { mergeReported } from '../../../device/reports/mergeReported';
import { keptDocuments } from '../../../device/reports/serviceData';
import { OnOff } from '../../../foundation/enums/screen';
import type { SmartFile } from '../../../foundation/types/consoleSettings';

/** Opens and closes documents one after the other. Two that opened at once would both stay open. */
const inTurn = createQueue();

/** Tells the service, and notes the new state at once: the report may come later than the next document is opened. */
async function setOpen(id: number, openStatus: OnOff): Promise<boolean> {
  if (await repeatChange(() => putVideoStationFileSmartFileUpdate({ id, openStatus }))) return false;
  keptDocuments.change((list) => changeNamed(list, 'id', [{ id, openStatus }], mergeReported));
  return true;
}

/**
 * Opens a document on the smart screen, or closes it. There is room for one, so those that were open are closed after
 * it: if it does not open, the screen keeps what it has. False when the service has refused.
 */
export const toggleDocument = ({ id, openStatus }: SmartFile): Promise<boolean> =>
  inTurn(async () => {
    if (openStatus === OnOff.on) return setOpen(id, OnOff.off);
    if (!(await setOpen(id, OnOff.on))) return false;
    const others = keptDocuments.get().filter((file) => file.id !== id && file.openStatus === OnOff.on);
    const closed = await Promise.all(others.map((file) => setOpen(file.id, OnOff.off)));
    return closed.every(Boolean);
  });
