import { themeChoice } from '../../../kit/theme/tokens';
import { ConsoleStatusTag, VirtualConsoleTag } from '../../foundation/enums/messages';
import { pageLanguageAtom } from '../../foundation/stores/pageLanguageAtom';
import { watchFields } from '../../foundation/stores/storeFields';
import { stopAll } from '../../foundation/utils/stopAll';
import { useBizModelStore } from '../stores/bizModelStore';
import { currentLocaleAndTheme } from './openVirtualConsoleRoute';
import {
  afterEachCut,
  announceClosedWindow,
  crossWindowMessenger,
  listenToVirtual,
  rejoinDeskWindow,
} from './windowMessengers';
import { awaitAbsence, keepPresence } from './windowPresence';

/**
 * Joins the main page to the desk's window: each knows whether the other runs, and the window follows every change of
 * language and theme. Gives the function that ends it.
 */
export function joinDeskWindow(): () => void {
  const sendLook = () =>
    void crossWindowMessenger.sendMessageToVirtual({
      tag: VirtualConsoleTag.changeLangTag,
      data: currentLocaleAndTheme(),
    });
  const sendReadiness = () =>
    void crossWindowMessenger.sendMessageToVirtual({
      tag: ConsoleStatusTag.isVirtualConsoleReady,
      data: useBizModelStore.getState().isVirtualConsoleReady === true,
    });
  let stopWaiting = () => {};

  keepPresence('console');
  return stopAll(
    () => stopWaiting(),
    afterEachCut(rejoinDeskWindow),
    pageLanguageAtom.subscribe(sendLook),
    themeChoice.subscribe(sendLook),
    watchFields(useBizModelStore, ['isVirtualConsoleReady'], sendReadiness),
    listenToVirtual({
      [VirtualConsoleTag.virtualConsoleReady]() {
        stopWaiting();
        stopWaiting = awaitAbsence('desk', announceClosedWindow);
        sendReadiness();
        // Its address has the look of its opening, which may have changed before it could listen.
        sendLook();
      },
    }),
  );
}
