import { getGlobalTheme } from '../../../kit/theme/tokens';
import { toast } from '../../../kit/toast/toast';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { formatMessage } from '../../foundation/messages/lookup';
import type { RouterChange } from './windowMessages';

/** Gives the language and theme of the page, for another window that is to look the same. */
export const currentLocaleAndTheme = () => ({
  locale: ConfigManage.getInstance().getInitLang(),
  theme: getGlobalTheme(),
});

interface Opening {
  /** The path of one of the window's pages, such as "/keys". */
  router: string;
  sendMessageToVirtual(change: RouterChange): Promise<void>;
}

/** Shows one of the pages of the desk's window. If the window is open, it goes there by itself, and comes forward. */
export async function openVirtualConsoleRoute({ router, sendMessageToVirtual }: Opening): Promise<void> {
  const look = currentLocaleAndTheme();
  void sendMessageToVirtual({ type: 'router-change', router, ...look });
  const failure = await window.desktopBridge?.openVirtualConsole({ router, ...look }).catch((error: unknown) => error);
  if (failure) toast.error(formatMessage({ id: 'common.operationFailed' }));
}
