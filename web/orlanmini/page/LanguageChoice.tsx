/*
 * Offers the page's languages and hands the chosen key to `LocaleStore`. The value shown comes
 * from the kit's configuration, so it changes only when the locale there does.
 */
import { Select } from 'antd';
import { useConfig } from '../../kit/config/providers';
import { LocaleStore } from '../locale/localeStore';
import { PAGE_LANGUAGES } from '../locale/pageLanguages';
import { useFormatMessage } from '../messages/lookup';

/** The page speaks the console's language until one is chosen here. */
export function LanguageChoice() {
  const formatMessage = useFormatMessage();
  const { locale } = useConfig();
  // `LocaleStore.set` is passed unbound, so it must work without `this`.
  return (
    <Select
      id="language"
      variant="borderless"
      popupMatchSelectWidth={false}
      aria-label={formatMessage({ id: 'common-menu-language' })}
      value={locale}
      options={PAGE_LANGUAGES.map(({ key, label }) => ({ value: key, label }))}
      onChange={LocaleStore.set}
    />
  );
}
