import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import type { ShellMessage } from '../../core/back/bridgeProtocol';
import { setLogStore } from '../common/logging/outputs';
import { BrowserLogPersistence } from '../common/logging/persistence/BrowserLogPersistence';
import { SharedConfigProvider } from '../kit/config/providers';
import { setGlobalLocale } from '../kit/locale/globalLocale';
import { setGlobalTheme, ThemeId, themeChoice, toKnownTheme } from '../kit/theme/tokens';
import { startLink } from './link/startLink';
import { SmallDevicePage } from './page/SmallDevicePage';

const APPEARANCE: (typeof ShellMessage)['appearance'] = 'orlanmini-appearance';

setGlobalTheme(themeChoice.get() ?? ThemeId.gray);
// The console's own page has the say, and tells its choices when this window opens or comes forward.
window.desktopBridge?.msg(APPEARANCE, (content) => {
  const { data } = content as { data: { theme: unknown; locale: string } };
  setGlobalTheme(toKnownTheme(data.theme));
  setGlobalLocale(data.locale, { isChoice: false });
});

setLogStore(BrowserLogPersistence);
startLink();
createRoot(document.getElementById('root') as HTMLElement).render(
  <StrictMode>
    <SharedConfigProvider>
      <SmallDevicePage />
    </SharedConfigProvider>
  </StrictMode>,
);
