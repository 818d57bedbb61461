import { type ReactNode, useSyncExternalStore } from 'react';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { KitLocaleStore } from '../../kit/locale/globalLocale';
import { ThemeId, themeChoice } from '../../kit/theme/tokens';
import { AppConfigProvider } from './AppConfigProvider';
import { LocaleStore } from './localeStore';

/** The console's theme and language: at first as it stored them, then as it tells them when this window comes forward. */
export const consoleLook = createStore<{ theme: unknown; locale?: string }>(() => ({
  theme: themeChoice.get() ?? ThemeId.gray,
  locale: KitLocaleStore.getChoice(),
}));

/** The page looks like the console, and speaks its language until the operator chooses another one here. */
export function PageRoot({ children }: { children: ReactNode }) {
  const { theme, locale } = useStore(consoleLook);
  const choice = useSyncExternalStore(LocaleStore.subscribe, LocaleStore.getChoice);
  return (
    <AppConfigProvider theme={theme} locale={choice ?? locale ?? LocaleStore.get()}>
      {children}
    </AppConfigProvider>
  );
}
