import { ConfigManage } from '../config/runtimeConfig';
import { LocaleId } from './localeId';

const CHINESE: readonly string[] = [LocaleId.zhCN, LocaleId.zhTW];

/** Gives what stands between a label and its text. The Chinese colon has its own width, and no blank after it. */
export const colon = (): string => (CHINESE.includes(ConfigManage.getInstance().getInitLang()) ? '：' : ': ');
