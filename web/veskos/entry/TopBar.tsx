import { Select } from 'antd';
import { useContext } from 'react';
import { useConfig } from '../../kit/config/providers';
import { ThemeId } from '../../kit/theme/tokens';
import { SUPPORTED_LANGUAGES, THEME_OPTIONS } from '../foundation/config/pageKeys';
import { ConfigManage, cfg } from '../foundation/config/runtimeConfig';
import { LocaleContext } from '../foundation/instances/localeContext';
import { useFormatMessage } from '../foundation/ui/PageLanguage';
import icon from './icon.svg';

const THEME_IDS = { dark: ThemeId.gray, light: ThemeId.default };

export function TopBar() {
  const formatMessage = useFormatMessage();
  const { locale, setLocale } = useContext(LocaleContext);
  const { theme, setGlobalTheme } = useConfig();
  const offered = ConfigManage.getCfg()?.supportLang ?? [];
  const languages = SUPPORTED_LANGUAGES.filter(({ key }) => offered.includes(key) || key === locale);
  return (
    <header className="top-bar">
      <img src={icon} alt="" width={24} height={24} />
      <strong>{cfg.softwareName}</strong>
      <span className="version">{cfg.version}</span>
      <Select
        id="theme"
        aria-label={formatMessage({ id: 'common-menu-theme' })}
        variant="borderless"
        popupMatchSelectWidth={false}
        value={theme}
        onChange={setGlobalTheme}
        options={THEME_OPTIONS.map(({ key }) => ({
          value: THEME_IDS[key],
          label: formatMessage({ id: `common-menu-theme-${key}` }),
        }))}
      />
      <Select
        id="language"
        aria-label={formatMessage({ id: 'common-menu-language' })}
        variant="borderless"
        popupMatchSelectWidth={false}
        value={locale || undefined}
        onChange={setLocale}
        options={languages.map(({ key, language }) => ({ value: key, label: language }))}
      />
    </header>
  );
}
