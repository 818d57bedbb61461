import { themeChoice } from '../../../kit/theme/tokens';
import { VirtualConsoleTag } from '../../foundation/enums/messages';
import { pageLanguageAtom } from '../../foundation/stores/pageLanguageAtom';
import { stopAll } from '../../foundation/utils/stopAll';
import { currentLocaleAndTheme } from './openVirtualConsoleRoute';
import { crossWindowMessenger, listenToVirtual } from './windowMessengers';
import { awaitAbsence, keepPresence } from './windowPresence';

/**
 * Joins the main page to the desk's window: each knows whether the other runs, and the window follows every change of
 * language and theme. Gives the function that ends it.
 */
export function joinDeskWindow(): () => void {
  const { sendMessageToVirtual, sendMessageToVesko } = crossWindowMessenger;
  const sendLook = () =>
    void sendMessageToVirtual({ tag: VirtualConsoleTag.changeLangTag, data: currentLocaleAndTheme() });
  let stopWaiting = () => {};

  keepPresence('console');
  return stopAll(
    () => stopWaiting(),
    pageLanguageAtom.subscribe(sendLook),
    themeChoice.subscribe(sendLook),
    listenToVirtual({
      [VirtualConsoleTag.virtualConsoleReady]() {
        stopWaiting();
        // A window that is closed can no longer say so, so this page says it to itself.
        stopWaiting = awaitAbsence(
          'desk',
          () => void sendMessageToVesko({ tag: VirtualConsoleTag.virtualConsoleClose }),
        );
      },
    }),
  );
}
