import { isLocaleId, LocaleId } from './localeId';

/** The language at start: the operator's choice, else the system's where the installation offers it, else English. */
export function chooseLanguage(stored: string | null, systemTag: string, offered: readonly LocaleId[]): LocaleId {
  // Other pages of this origin store traditional Chinese and English under other tags.
  if (stored) return isLocaleId(stored) ? stored : toLocaleId(stored);
  const system = toLocaleId(systemTag);
  return offered.includes(system) ? system : LocaleId.enUS;
}

function toLocaleId(tag: string): LocaleId {
  if (/^zh-(hant|tw|hk|mo)\b/i.test(tag)) return LocaleId.zhTW;
  if (/^zh\b/i.test(tag)) return LocaleId.zhCN;
  return /^ko\b/i.test(tag) ? LocaleId.koKR : LocaleId.enUS;
}
