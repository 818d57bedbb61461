import { isRecord } from '../../common/isRecord';
import type { LanguageSource } from '../foundation/messages/chooseLanguage';
import { pageStorage } from '../foundation/storage/pageStorage';

/**
 * Those who may say in which language the page starts: the operator, the installation, the registry, then the system. A
 * page in a tab may be on another computer than these, so there only the operator and the browser count.
 */
export function listLanguageSources(): LanguageSource[] {
  const bridge = window.desktopBridge;
  const stored = () => pageStorage.getItem('locale');
  if (!bridge || bridge.config.isTab) return [stored, () => navigator.language];

  // On other systems the shell answers Chinese when no language is named, and the browser knows better.
  const canAskSystem = bridge.isMacOS() || navigator.platform.startsWith('Win');
  return [
    stored,
    async () => readInstalledLanguage((await bridge.getInstallLang()).data),
    () => bridge.queryLang(),
    () => (canAskSystem ? bridge.getSystemLang() : navigator.language),
  ];
}

/** The installer writes either the language alone or a record that holds it. */
const readInstalledLanguage = (data: unknown) =>
  isRecord(data) ? Object.values(data).find((value) => typeof value === 'string') : data;
