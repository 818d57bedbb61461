import { type ReactNode, useSyncExternalStore } from 'react';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { ThemeId, themeChoice } from '../../kit/theme/tokens';
import { AppConfigProvider } from './AppConfigProvider';
import { LocaleStore } from './localeStore';

/** The console's theme and language. It tells them when this window opens or comes forward. */
export const consoleLook = createStore<{ theme: unknown; locale?: string }>(() => ({
  theme: themeChoice.get() ?? ThemeId.gray,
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
