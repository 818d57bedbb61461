// Loads all languages, so that a unit test can read any of them without having chosen it.
import { LocaleId } from '../../web/veskos/foundation/messages/localeId';
import { fetchDictionary } from '../../web/veskos/foundation/messages/pageDictionaries';

await Promise.all(Object.values(LocaleId).map(fetchDictionary));
