import { ConfigProvider } from 'antd';
import { type ReactNode, useEffect, useSyncExternalStore } from 'react';
import { followListKeys } from '../../gestures/followListKeys';
import { KitLocaleStore, setGlobalLocale } from '../../locale/globalLocale';
import { getGlobalTheme, setGlobalTheme, type ThemeId, themeChoice, toKnownTheme } from '../../theme/tokens';
import { KitScope } from './KitScope';
import { type PageChoice, usePageChoice } from './usePageChoice';

export interface KitConfigProviderProps {
  /** The language. By default it is the remembered one. */
  locale?: string;
  /** The theme. By default it is the remembered one. */
  theme?: ThemeId;
  /** Whether both are stored for the next start. A page that is told them by another one leaves this to that page. */
  isChoice?: boolean;
  children?: ReactNode;
}

const LOCALE: PageChoice<string> = { ...KitLocaleStore, apply: setGlobalLocale };
const THEME: PageChoice<ThemeId> = { get: getGlobalTheme, subscribe: themeChoice.subscribe, apply: setGlobalTheme };

/** Gives a page its theme, its language and the kit's settings. A page wraps all its content in this. */
export function SharedConfigProvider({
  locale: givenLocale,
  theme: givenTheme,
  isChoice = true,
  children,
}: KitConfigProviderProps) {
  const locale = usePageChoice(LOCALE, givenLocale, isChoice);
  const theme = toKnownTheme(usePageChoice(THEME, givenTheme, isChoice));
  useEffect(followListKeys, []);
  return (
    <KitScope locale={locale} theme={theme}>
      {children}
    </KitScope>
  );
}

/** Gives the page's theme and language to dialogs and toasts, which are drawn outside the page's tree. */
function DetachedScope({ children }: { children: ReactNode }) {
  const locale = useSyncExternalStore(LOCALE.subscribe, LOCALE.get);
  const theme = useSyncExternalStore(THEME.subscribe, THEME.get);
  return (
    <KitScope locale={locale} theme={theme}>
      {children}
    </KitScope>
  );
}

ConfigProvider.config({ holderRender: (children) => <DetachedScope>{children}</DetachedScope> });
