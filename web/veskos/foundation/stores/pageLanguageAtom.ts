import type { LocaleId } from '../messages/localeId';
import { createAtom } from './atom';

/** For code without a view that must hear of a change. Only `setPageLanguage` writes it. */
export const pageLanguageAtom = createAtom<LocaleId | undefined>('page-language', undefined);
