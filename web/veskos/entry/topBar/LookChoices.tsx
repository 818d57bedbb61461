/*
 * Draws two menus in the bar, one for the language and one for the theme. Each reads its current
 * value from a context or hook, marks the matching item, and hands a click back to the setter from
 * the same source. Both go through Choice, which pairs a labelled button with a popup menu.
 */
import { type ReactNode, useContext } from 'react';
import { useConfig } from '../../../kit/config/providers';
import { KitIcon } from '../../../kit/controls/iconFont';
import { ThemeId } from '../../../kit/theme/tokens';
import { SUPPORTED_LANGUAGES, THEME_OPTIONS } from '../../foundation/config/pageKeys';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { LocaleContext } from '../../foundation/instances/localeContext';
import { colon } from '../../foundation/messages/colon';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PopupMenu } from '../../foundation/ui/PopupMenu';

/**
 * Ties the keys of the theme options to the kit's theme ids. It is read both ways: forward to set
 * a theme, and by search to find which option is current.
 */
const THEME_IDS = { dark: ThemeId.gray, light: ThemeId.default };

export function LookChoices() {
  const formatMessage = useFormatMessage();
  const { locale, setLocale } = useContext(LocaleContext);
  const { theme, setGlobalTheme } = useConfig();
  const offered = ConfigManage.getCfg()?.supportLang ?? [];
  // The current language stays in the list even when the configuration does not offer it, as the
  // button takes its name from this list. Without a configuration, the current language is the
  // only one left.
  const languages = SUPPORTED_LANGUAGES.filter(({ key }) => offered.includes(key) || key === locale);
  const languageName = languages.find(({ key }) => key === locale)?.language;
  return (
    <>
      <Choice
        id="language"
        label={`${formatMessage({ id: 'common-menu-language' })}${colon()}${languageName}`}
        chosen={locale}
        items={languages.map(({ key, language }) => ({ key, label: language, onClick: () => setLocale(key) }))}
      >
        {languageName}
      </Choice>
      <Choice
        id="theme"
        label={formatMessage({ id: 'common-menu-theme' })}
        chosen={THEME_OPTIONS.find(({ key }) => THEME_IDS[key] === theme)?.key}
        items={THEME_OPTIONS.map(({ key }) => ({
          key,
          label: formatMessage({ id: `common-menu-theme-${key}` }),
          onClick: () => setGlobalTheme(THEME_IDS[key]),
        }))}
      >
        <KitIcon type="frame-theme" />
      </Choice>
    </>
  );
}

interface ChoiceProps {
  id: string;
  label: string;
  /**
   * Undefined when the current theme matches none of the options.
   */
  chosen: string | undefined;
  items: { key: string; label: string; onClick(): void }[];
  children: ReactNode;
}

/**
 * The default keeps selectedKeys an array of strings when nothing is chosen.
 */
function Choice({ id, label, chosen = '', items, children }: ChoiceProps) {
  return (
    <PopupMenu placement="bottomRight" items={items} selectedKeys={[chosen]}>
      <button type="button" id={id} className="bar-button" aria-haspopup="menu" aria-label={label} title={label}>
        {children}
      </button>
    </PopupMenu>
  );
}
