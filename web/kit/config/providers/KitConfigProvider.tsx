import { THEMES } from '../../theme/tokens';
import { KIT_LANGUAGES } from '../sharedDictionaries/kitLanguages';
import { useConfig } from '../useConfig';
import { KitRegistryContext } from '../useKitMessage';
import { type KitConfigProviderProps, SharedConfigProvider } from './SharedConfigProvider';

/** Gives a page what `SharedConfigProvider` does, and the kit's own vocabulary, which no control needs. */
export const KitConfigProvider = ({ children, ...choices }: KitConfigProviderProps) => (
  <SharedConfigProvider {...choices}>
    <KitRegistryContext value={KIT_LANGUAGES}>{children}</KitRegistryContext>
  </SharedConfigProvider>
);

KitConfigProvider.locales = KIT_LANGUAGES;
KitConfigProvider.themes = THEMES;
KitConfigProvider.useConfig = useConfig;
