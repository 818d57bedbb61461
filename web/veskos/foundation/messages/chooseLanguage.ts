import { isLocaleId, LocaleId } from './localeId';

/** Gives a language tag in any notation, or nothing. */
export type LanguageSource = () => unknown;

/**
 * Finds the language at start: that of the first source whose language the installation offers, or else English. A
 * source is asked only when none before it has decided, since some of them take a second.
 */
export async function chooseLanguage(
  sources: readonly LanguageSource[],
  offered: readonly LocaleId[],
): Promise<LocaleId> {
  for (const ask of sources) {
    const locale = toLocaleId(
      await Promise.resolve()
        .then(ask)
        .catch(() => undefined),
    );
    if (locale && offered.includes(locale)) return locale;
  }
  return offered.includes(LocaleId.enUS) ? LocaleId.enUS : (offered[0] ?? LocaleId.enUS);
}

/** Finds the locale id for a language tag. Installers, systems and other pages write tags in different ways. */
function toLocaleId(tag: unknown): LocaleId | undefined {
  if (typeof tag !== 'string') return undefined;
  if (/^zh[-_](hant|tw|hk|mo)\b/i.test(tag)) return LocaleId.zhTW;
  if (/^zh(?![a-z])/i.test(tag)) return LocaleId.zhCN;
  if (/^ko(?![a-z])/i.test(tag)) return LocaleId.koKR;
  if (/^(en|us)(?![a-z])/i.test(tag)) return LocaleId.enUS;
  return isLocaleId(tag) ? tag : undefined;
}
