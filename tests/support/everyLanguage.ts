// A unit test may read any language without having chosen it.
import { LocaleId } from '../../web/veskos/foundation/messages/localeId';
import { fetchDictionary } from '../../web/veskos/foundation/messages/pageDictionaries';

await Promise.all(Object.values(LocaleId).map(fetchDictionary));
