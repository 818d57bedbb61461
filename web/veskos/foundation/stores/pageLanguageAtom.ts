import type { LocaleId } from '../messages/localeId';
import { createAtom } from './atom';

/** The page's language, for code without a view that follows its changes. Only `setPageLanguage` writes it. */
export const pageLanguageAtom = createAtom<LocaleId | undefined>('page-language', undefined);
