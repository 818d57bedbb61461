import { createContext, useContext, useMemo } from 'react';
import { createFormatter, type FormatMessage } from '../locale/dictionary';
import { useKitSetting } from './kitSettings';
import { CONTROL_MESSAGE_REGISTRY, findLanguage, SHARED_MESSAGE_REGISTRY } from './sharedDictionaries/languages';
import { KitLocaleContext } from './useConfig';

/** The texts that the nearest provider has installed. They are looked through before the others. */
export const KitRegistryContext = createContext(SHARED_MESSAGE_REGISTRY);

const CONTROL_REGISTRIES = [SHARED_MESSAGE_REGISTRY, CONTROL_MESSAGE_REGISTRY];

/** Gives the text of a message id in the current language. A text that is no id comes back as it is. */
export function useKitMessage(): FormatMessage {
  const { locale } = useContext(KitLocaleContext);
  const installed = useContext(KitRegistryContext);
  const pageMessages = useKitSetting('messages');
  return useMemo(() => {
    const dictionaries = [installed, ...CONTROL_REGISTRIES].map((registry) => findLanguage(registry, locale).value);
    return createFormatter(...dictionaries, pageMessages);
  }, [locale, installed, pageMessages]);
}
