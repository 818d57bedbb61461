/**
 * Lists the language tags that the page knows and narrows an unknown value to one of them by exact
 * match, so 'en' alone is refused.
 */
export enum LocaleId {
  enUS = 'en-US',
  zhCN = 'zh-CN',
  zhTW = 'zh-TW',
  arSA = 'ar-SA',
  deDE = 'de-DE',
  esES = 'es-ES',
  frFR = 'fr-FR',
  hiIN = 'hi-IN',
  idID = 'id-ID',
  itIT = 'it-IT',
  jaJP = 'ja-JP',
  koKR = 'ko-KR',
  ptBR = 'pt-BR',
  ruRU = 'ru-RU',
  thTH = 'th-TH',
  trTR = 'tr-TR',
  viVN = 'vi-VN',
  zhHK = 'zh-HK',
}

const LOCALE_IDS: ReadonlySet<unknown> = new Set(Object.values(LocaleId));

export const isLocaleId = (tag: unknown): tag is LocaleId => LOCALE_IDS.has(tag);
