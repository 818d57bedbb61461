import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import type { ShellMessage } from '../../core/back/bridgeProtocol';
import { SharedConfigProvider } from '../kit/config/providers';
import { TitleBar } from '../kit/controls/titleBar';
import { setGlobalLocale } from '../kit/locale/globalLocale';
import { setGlobalTheme, ThemeId, themeChoice, toKnownTheme } from '../kit/theme/tokens';
import './page.css';

const APPEARANCE: (typeof ShellMessage)['appearance'] = 'orlanmini-appearance';

const bridge = window.desktopBridge;
const actions = bridge && {
  minimize: () => bridge.orlanminiMinimizeWindow(),
  maximize: () => bridge.orlanminiMaximizeWindow(),
  restore: () => bridge.orlanminiWindowRestore(),
  close: () => bridge.orlanminiCloseWindow(),
};

setGlobalTheme(themeChoice.get() ?? ThemeId.gray);
// The console's own page has the say, and tells its choices when this window opens or comes forward.
bridge?.msg(APPEARANCE, (content) => {
  const { data } = content as { data: { theme: unknown; locale: string } };
  setGlobalTheme(toKnownTheme(data.theme));
  setGlobalLocale(data.locale, { isChoice: false });
});

createRoot(document.getElementById('root') as HTMLElement).render(
  <StrictMode>
    <SharedConfigProvider>
      <div className="small-device-page">
        <TitleBar title="Orlan Mini" actions={actions} />
      </div>
    </SharedConfigProvider>
  </StrictMode>,
);
