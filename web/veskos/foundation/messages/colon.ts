import { colonIn } from '../../../common/colonIn';
import { ConfigManage } from '../config/runtimeConfig';

/** Gives what stands between a label and its text in the page's present language. */
export const colon = (): string => colonIn(ConfigManage.getInstance().getInitLang());
