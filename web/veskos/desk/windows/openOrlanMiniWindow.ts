import { toast } from '../../../kit/toast/toast';
import { formatMessage } from '../../foundation/messages/lookup';

/** At the corner of the display. From there the operator moves it and gives it another size. */
const PLACE = { x: 0, y: 0, movable: true, resizable: true };

/** Shows the window in which the small desks are set up. One that is open comes forward. */
export async function openOrlanMiniWindow(): Promise<void> {
  const failure = await window.desktopBridge?.openOrlanMini(PLACE).catch((error: unknown) => error);
  if (failure) toast.error(formatMessage({ id: 'common.operationFailed' }));
}

const opening = { openOrlanMiniWindow };

export const useOpenOrlanMiniWindow = () => opening;
