import { toast } from '../../../kit/toast/toast';
import { formatMessage } from '../../foundation/messages/lookup';

/** The window opens at the corner of the display, and the operator can move and resize it. */
const PLACE = { x: 0, y: 0, movable: true, resizable: true };

/** Opens the window in which the small desks are set up, or brings it forward. */
export async function openOrlanMiniWindow(): Promise<void> {
  const failure = await window.desktopBridge?.openOrlanMini(PLACE).catch((error: unknown) => error);
  if (failure) toast.error(formatMessage({ id: 'common.operationFailed' }));
}
