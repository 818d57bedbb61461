import type { HeaderTarget } from '../../api/client/send';
import { OWN_DESK } from '../../api/contract/desk/addressees';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { VIRTUAL_ORLANMINI_DEVICE } from '../constants';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';

/** Gives the test whether the page still lays out this desk. What arrives for another one by then must be dropped. */
export function rememberDesk(): () => boolean {
  const { consoleType, orlanminiSelectedSn } = useConsoleConfigStore.getState();
  return () => {
    const now = useConsoleConfigStore.getState();
    return now.consoleType === consoleType && now.orlanminiSelectedSn === orlanminiSelectedSn;
  };
}

/**
 * The keys of a small console are its own. The request goes to the one that the page has chosen, or else to the one that
 * is entered. All others are the service's.
 */
export function getDeskAddressee(): HeaderTarget | undefined {
  const { consoleType, orlanminiSelectedSn: sn } = useConsoleConfigStore.getState();
  if (consoleType !== ConsoleType.orlanmini || sn === VIRTUAL_ORLANMINI_DEVICE.sn) return OWN_DESK;
  return sn ? { sn } : undefined;
}
