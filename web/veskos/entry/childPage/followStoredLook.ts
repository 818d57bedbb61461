import { setGlobalTheme, toKnownTheme } from '../../../kit/theme/tokens';
import { isLocaleId } from '../../foundation/messages/localeId';
import { showPageLanguage } from '../../foundation/ui/PageLanguage';

/**
 * Has this page take every theme and language that the operator chooses on another one. All pages of the console store
 * the choice in the same place, and the browser tells the others of a change. Gives the function that ends it.
 */
export function followStoredLook(): () => void {
  function follow({ key, newValue }: StorageEvent): void {
    if (key === 'theme' && newValue) setGlobalTheme(toKnownTheme(Number(newValue)));
    if (key === 'locale' && isLocaleId(newValue)) void showPageLanguage(newValue);
  }
  window.addEventListener('storage', follow);
  return () => window.removeEventListener('storage', follow);
}
