import { type ReactNode, useEffect, useState } from 'react';
import { createLogger } from '../../common/logging/logger';
import { configureKit } from '../../kit/config/kitSettings';
import { SharedConfigProvider } from '../../kit/config/providers';
import { isThemeId, ThemeId as PageTheme } from '../../kit/theme/tokens';
import { RuntimeProvider } from './PageRuntime';
import { fetchPageMessages, normalizePageLocale, PageLocale } from './pageLanguages';

interface AppConfigProviderProps {
  locale?: string;
  theme?: unknown;
  runtime?: string;
  children?: ReactNode;
}

const logger = createLogger();

/** The root of the page's views. It gives them their language, theme and runtime, and stores none of these. */
export function AppConfigProvider({ locale = PageLocale.enUS, theme, runtime, children }: AppConfigProviderProps) {
  const shownLocale = useFetchedLocale(normalizePageLocale(locale));
  if (!shownLocale) return null;
  return (
    <SharedConfigProvider locale={shownLocale} theme={isThemeId(theme) ? theme : PageTheme.gray} isChoice={false}>
      <RuntimeProvider runtime={runtime}>{children}</RuntimeProvider>
    </SharedConfigProvider>
  );
}

/** Follows the locale once its texts are there, so that the page never shows two languages, or none. */
function useFetchedLocale(locale: PageLocale): PageLocale | undefined {
  const [fetched, setFetched] = useState<PageLocale>();
  useEffect(() => {
    let isWanted = true;
    fetchPageMessages(locale)
      .then((messages) => {
        if (!isWanted) return;
        configureKit({ messages });
        setFetched(locale);
      })
      .catch((error) => {
        logger.error('[AppConfigProvider] the texts could not be fetched', error);
        // Without its texts the page shows their ids, and can still be used.
        setFetched((shown) => shown ?? locale);
      });
    return () => {
      isWanted = false;
    };
  }, [locale]);
  return fetched;
}
