export { KitLocaleStore, setGlobalLocale } from '../../locale/globalLocale';
export { KitLocaleId } from '../../locale/localeIds';
export {
  SHARED_MESSAGES_EN_US,
  SHARED_MESSAGES_KO_KR,
  SHARED_MESSAGES_ZH_CN,
  SHARED_MESSAGES_ZH_HANT,
} from '../../locale/sharedMessages';
export { useConfig } from '../useConfig';
export { kitIntl } from './kitIntl';
export { KIT_LANGUAGES } from './kitLanguages';
export {
  buildLanguageRegistry,
  findLanguage,
  type LanguageEntry,
  SHARED_LANGUAGES,
  SHARED_MESSAGE_REGISTRY,
} from './languages';
