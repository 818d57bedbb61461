import { colonIn } from '../../common/colonIn';
import { KitLocaleStore } from './globalLocale';

/** Gives what stands between a label and its text in the page's present language. */
export const colon = (): string => colonIn(KitLocaleStore.get());
