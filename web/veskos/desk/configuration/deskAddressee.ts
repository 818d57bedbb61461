import type { ServiceRequestHeaders } from '../../api/client/deviceHeaders';
import { OWN_DESK } from '../../api/contract/desk/addressees';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';

/** The keys of a small console are its own, and the request goes to the one that is entered. All others are the service's. */
export const getDeskAddressee = (): ServiceRequestHeaders | undefined =>
  useConsoleConfigStore.getState().consoleType === ConsoleType.orlanmini ? undefined : OWN_DESK;
