import { setLogStore } from '../../common/logging/outputs';
import { BrowserLogPersistence } from '../../common/logging/persistence/BrowserLogPersistence';
import { configureKit } from '../../kit/config/kitSettings';
import { isThemeId, setGlobalTheme, ThemeId, themeChoice } from '../../kit/theme/tokens';
import { ConfigManage, cfg, withPageServerAddresses } from '../foundation/config/runtimeConfig';
import { chooseLanguage } from '../foundation/messages/chooseLanguage';
import { LocaleId } from '../foundation/messages/localeId';
import { getStoredSetting, setStoredSetting } from '../foundation/storage/storedSettings';
import { showPageLanguage } from '../foundation/ui/PageLanguage';
import { listLanguageSources } from './listLanguageSources';

/** The choices in the address of a page, which may stand behind its route. */
const readAddress = () => new URLSearchParams(location.href.split('?').at(-1));

/** Settles the log, configuration, theme and language, which every page needs before its first view. */
export async function prepareLook(): Promise<void> {
  setLogStore(BrowserLogPersistence);
  const config = ConfigManage.getInstance();
  const supportLang = await readOfferedLanguages();
  config.setConfig({ ...withPageServerAddresses(cfg), supportLang });

  const { isSmallConsole, isBigConsole } = config.getExpandCfg();
  configureKit({
    platform: isSmallConsole || isBigConsole ? 'console' : 'pc',
    isTouch: cfg.isTouch,
    storedChoices: { get: getStoredSetting, set: setStoredSetting },
  });
  const address = readAddress();
  // The theme is dark unless one was chosen, because consoles stand in dark rooms.
  setGlobalTheme([Number(address.get('theme') || Number.NaN)].find(isThemeId) ?? themeChoice.get() ?? ThemeId.gray);
  const offered = config.getConfig().supportLang ?? [];
  const locale = await chooseLanguage([() => address.get('locale'), ...listLanguageSources()], offered);
  await showPageLanguage(locale).catch(() => showPageLanguage(LocaleId.enUS));
}

/** Reads the languages that are offered. The shell knows of a change that was made since it started. */
async function readOfferedLanguages(): Promise<string[]> {
  const offered = await window.desktopBridge?.readSysLang().catch(() => undefined);
  return Array.isArray(offered) ? offered : cfg.supportLang;
}
