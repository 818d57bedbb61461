import { configureKit } from '../../kit/config/kitSettings';
import { setGlobalTheme, ThemeId, themeChoice } from '../../kit/theme/tokens';
import { loadCardTypeConfigs } from '../device/featureFiles/deviceFeatures';
import { ConfigManage, cfg, withPageServerAddresses } from '../foundation/config/runtimeConfig';
import { ModelId } from '../foundation/enums/device';
import { chooseLanguage } from '../foundation/messages/chooseLanguage';
import { LocaleId } from '../foundation/messages/localeId';
import { pageStorage } from '../foundation/storage/pageStorage';
import { getStoredSetting, setStoredSetting } from '../foundation/storage/storedSettings';
import { setPageLanguage } from '../foundation/ui/PageLanguage';

/** What must be settled before the first request and the first view. */
export async function preparePage(): Promise<void> {
  // Nothing waits for this. Without it the console's common names stay.
  void loadCardTypeConfigs(Object.values(ModelId).filter((value) => typeof value === 'number'));
  const config = ConfigManage.getInstance();
  config.setConfig(withPageServerAddresses(cfg));

  const { isSmallConsole, isBigConsole } = config.getExpandCfg();
  configureKit({
    platform: isSmallConsole || isBigConsole ? 'console' : 'pc',
    isTouch: cfg.isTouch,
    storedChoices: { get: getStoredSetting, set: setStoredSetting },
  });
  // Consoles stand in dark rooms.
  setGlobalTheme(themeChoice.get() ?? ThemeId.gray);
  await setPageLanguage(
    chooseLanguage(pageStorage.getItem('locale'), navigator.language, config.getConfig().supportLang ?? []),
  ).catch(() => setPageLanguage(LocaleId.enUS));
}
