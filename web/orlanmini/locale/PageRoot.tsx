import { type ReactNode, useSyncExternalStore } from 'react';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { KitLocaleStore } from '../../kit/locale/globalLocale';
import { ThemeId, themeChoice } from '../../kit/theme/tokens';
import { AppConfigProvider } from './AppConfigProvider';
import { LocaleStore } from './localeStore';

interface ConsoleLook {
  theme: unknown;
  locale?: string;
  /** The name of the hardware console, whose screens are worked by finger. A desktop has none. */
  runtime?: string;
}

/** The console's look and language: at first as it has stored them, and then as it tells them. */
export const consoleLook = createStore<ConsoleLook>(() => ({
  theme: themeChoice.get() ?? ThemeId.gray,
  locale: KitLocaleStore.getChoice(),
}));

/** Makes the page look like the console, and speak its language until the operator chooses another one here. */
export function PageRoot({ children }: { children: ReactNode }) {
  const { theme, locale, runtime } = useStore(consoleLook);
  const choice = useSyncExternalStore(LocaleStore.subscribe, LocaleStore.getChoice);
  return (
    <AppConfigProvider theme={theme} runtime={runtime} locale={choice ?? locale ?? LocaleStore.get()}>
      {children}
    </AppConfigProvider>
  );
}
