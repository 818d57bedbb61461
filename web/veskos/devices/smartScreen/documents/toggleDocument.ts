import { isSuccess } from '../../../api/client/serviceReply';
import { putVideoStationFileSmartFileUpdate } from '../../../api/endpoints/videoStation';
import { OnOff } from '../../../foundation/enums/screen';
import { fileListState } from '../../../foundation/stores/consoleAtoms';
import type { SmartFile } from '../../../foundation/types/consoleSettings';

/**
 * Opens a document on the smart screen, or closes it. There is room for one, so those that were open are closed after
 * it: if it does not open, the screen keeps what it has. False when the service has refused.
 */
export async function toggleDocument({ id, openStatus }: SmartFile): Promise<boolean> {
  const isOpen = openStatus === OnOff.on;
  const reply = await putVideoStationFileSmartFileUpdate({ id, openStatus: isOpen ? OnOff.off : OnOff.on });
  if (!isSuccess(reply)) return false;
  if (isOpen) return true;
  const others = fileListState.get().fileList.filter((file) => file.id !== id && file.openStatus === OnOff.on);
  const closed = await Promise.all(
    others.map((file) => putVideoStationFileSmartFileUpdate({ id: file.id, openStatus: OnOff.off })),
  );
  return closed.every(isSuccess);
}
