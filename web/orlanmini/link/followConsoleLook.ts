import type { ShellMessage } from '../../../core/back/bridgeProtocol';
import { logger } from '../../veskos/foundation/logging/logger';
import { consoleLook } from '../locale/PageRoot';

const APPEARANCE: (typeof ShellMessage)['appearance'] = 'orlanmini-appearance';

type Look = ReturnType<typeof consoleLook.getState>;

/**
 * Makes the page look like the console. The console tells its look when it opens this window, and is asked for it
 * whenever the window comes forward.
 */
export function followConsoleLook(): void {
  const bridge = window.desktopBridge;
  if (!bridge) return;
  const take = (look: unknown) => look && consoleLook.setState(look as Look);
  const ask = () =>
    bridge
      .orlanminiGetAppearance()
      .then(take)
      .catch((error) => logger.warn('the console did not tell its look', error));
  bridge.msg(APPEARANCE, (content) => take((content as { data: Look }).data));
  window.addEventListener('focus', ask);
  void ask();
}
