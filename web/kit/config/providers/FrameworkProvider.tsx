/*
 * Wraps its children in the antd provider, set up with the kit's fixed manners and with the theme
 * and language of the surrounding scope. Whether the page is touched flows two ways from here:
 * into the theme for the ready-made controls, and as a class on the root element for style sheets.
 */
import { ConfigProvider, type ConfigProviderProps, Empty } from 'antd';
import { type ReactNode, useLayoutEffect, useMemo } from 'react';
import { KitIcon } from '../../controls/iconFont';
import { buildFrameworkTheme } from '../../theme/buildFrameworkTheme';
import { useKitSetting } from '../kitSettings';
import { findLanguage, SHARED_LANGUAGES } from '../sharedDictionaries/languages';
import { useConfig } from '../useConfig';
import { useCoarsePointer } from './useCoarsePointer';
import '../../theme/base.css';

/** The icons and the calm manners of every ready-made control, also of those that a page uses directly. */
const MANNERS: ConfigProviderProps = {
  wave: { disabled: true },
  form: { colon: false },
  button: { autoInsertSpace: false },
  modal: { closeIcon: <KitIcon type="icon-close-line1" /> },
  select: { suffix: <KitIcon type="icon-arrow-down-s-line" /> },
  alert: {
    closeIcon: <KitIcon type="icon-close-line" />,
    infoIcon: <KitIcon type="icon-information-line" />,
    successIcon: <KitIcon type="icon-checkbox-circle-line" />,
    warningIcon: <KitIcon type="icon-Warning1" />,
    errorIcon: <KitIcon type="icon-close-circle-fill" />,
  },
  empty: { image: Empty.PRESENTED_IMAGE_SIMPLE },
};

/** Hands the page's theme and language to the ready-made controls, and whether the page is touched. */
export function FrameworkProvider({ children }: { children?: ReactNode }) {
  const { locale, theme } = useConfig();
  const isCoarse = useCoarsePointer();
  // Either source is enough, so a setting of false does not switch off touch where the pointer is
  // coarse.
  const isTouch = useKitSetting('isTouch') || isCoarse;
  // The theme object is built anew only when one of its two inputs changes, not on each render.
  const frameworkTheme = useMemo(() => buildFrameworkTheme(theme, isTouch), [theme, isTouch]);

  // A layout effect runs before the browser paints, so the class and the new theme show up
  // together.
  useLayoutEffect(() => {
    document.documentElement.classList.toggle('fenn-touch', isTouch);
  }, [isTouch]);

  return (
    <ConfigProvider {...MANNERS} theme={frameworkTheme} locale={findLanguage(SHARED_LANGUAGES, locale).frameworkLocale}>
      {children}
    </ConfigProvider>
  );
}
