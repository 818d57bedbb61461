import type { RequestOptions } from '../../api/client/send';
import { OWN_DESK } from '../../api/contract/desk/addressees';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { VIRTUAL_ORLANMINI_DEVICE } from '../constants';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';

/**
 * Remembers the desk that the page lays out, and gives the test whether it still does. What arrives later for another
 * one must be dropped.
 */
export function rememberDesk(): () => boolean {
  const desk = nameDesk();
  return () => nameDesk() === desk;
}

/** Names the desk. The page of another desk may also know a small console, which then makes no difference. */
function nameDesk(): string | undefined {
  const { consoleType, orlanminiSelectedSn } = useConsoleConfigStore.getState();
  return consoleType === ConsoleType.orlanmini ? `${consoleType} ${orlanminiSelectedSn}` : consoleType;
}

/**
 * Gives the device for requests about keys. Those of a small console go to the one that the page has chosen, or else to
 * the one that is entered. For all other desks the service answers itself.
 */
export function getDeskAddressee(): RequestOptions | undefined {
  const { consoleType, orlanminiSelectedSn: sn } = useConsoleConfigStore.getState();
  if (consoleType !== ConsoleType.orlanmini || sn === VIRTUAL_ORLANMINI_DEVICE.sn) return OWN_DESK;
  return sn ? { sn } : undefined;
}
