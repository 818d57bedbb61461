/*
 * Puts the language and the theme into two contexts and nests the provider of the ready-made
 * controls inside them, since it takes both from `useConfig`.
 */
import { type ReactNode, useMemo } from 'react';
import type { ThemeId } from '../../theme/tokens';
import { KitLocaleContext, KitThemeContext } from '../useConfig';
import { FrameworkProvider } from './FrameworkProvider';

/** Gives a language and a theme to everything below it. */
export function KitScope({ locale, theme, children }: { locale: string; theme: ThemeId; children?: ReactNode }) {
  // React compares context values by identity, so a new object on each render would render all
  // readers again.
  const localeValue = useMemo(() => ({ locale }), [locale]);
  const themeValue = useMemo(() => ({ theme }), [theme]);
  return (
    <KitLocaleContext value={localeValue}>
      <KitThemeContext value={themeValue}>
        <FrameworkProvider>{children}</FrameworkProvider>
      </KitThemeContext>
    </KitLocaleContext>
  );
}
