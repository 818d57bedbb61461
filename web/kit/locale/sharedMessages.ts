import { readColumn } from './dictionary';
import sharedTexts from './sharedTexts.json';

export const SHARED_MESSAGES_EN_US = readColumn(0, sharedTexts);
export const SHARED_MESSAGES_ZH_CN = readColumn(1, sharedTexts);
export const SHARED_MESSAGES_ZH_HANT = readColumn(2, sharedTexts);
export const SHARED_MESSAGES_KO_KR = readColumn(3, sharedTexts);
