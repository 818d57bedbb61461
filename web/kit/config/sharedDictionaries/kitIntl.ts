import type { PlaceholderValues } from '../../../common/fillPlaceholders';
import { createFormatter } from '../../locale/dictionary';
import { KitLocaleStore } from '../../locale/globalLocale';
import { KIT_LANGUAGES } from './kitLanguages';
import { findLanguage } from './languages';

/** The kit's vocabulary in the current language, for code outside views. */
export const kitIntl = {
  formatMessage: ({ id }: { id: string }, values?: PlaceholderValues): string =>
    createFormatter(findLanguage(KIT_LANGUAGES, KitLocaleStore.get()).value)(id, values),
};
