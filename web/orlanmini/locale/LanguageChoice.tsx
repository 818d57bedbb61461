import { Select } from 'antd';
import { useConfig } from '../../kit/config/providers';
import { useFormatMessage } from '../messages/lookup';
import { LocaleStore } from './localeStore';
import { PAGE_LANGUAGES } from './pageLanguages';

const OPTIONS = PAGE_LANGUAGES.map(({ key, label }) => ({ value: key, label }));

/** Lets the operator choose the page's language. From then on it no longer follows the console's. */
export function LanguageChoice() {
  const formatMessage = useFormatMessage();
  return (
    <Select<string>
      aria-label={formatMessage({ id: 'common-menu-language' })}
      variant="borderless"
      popupMatchSelectWidth={false}
      options={OPTIONS}
      value={useConfig().locale}
      onChange={LocaleStore.set}
    />
  );
}
