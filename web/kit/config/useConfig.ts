import { createContext, useContext } from 'react';
import { KitLocaleStore, setGlobalLocale } from '../locale/globalLocale';
import { setGlobalTheme, ThemeId } from '../theme/tokens';

export const KitLocaleContext = createContext({ locale: KitLocaleStore.get() });
export const KitThemeContext = createContext({ theme: ThemeId.default });

/** Gives the page's language and theme, and the means to switch them. A view that calls it follows every switch. */
export function useConfig() {
  const { locale } = useContext(KitLocaleContext);
  const { theme } = useContext(KitThemeContext);
  return { locale, theme, setGlobalLocale, setGlobalTheme };
}
