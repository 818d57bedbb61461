import { readColumn } from './dictionary';
import sharedTexts from './sharedTexts.json';

export const SHARED_MESSAGES_EN_US = readColumn(sharedTexts, 0);
export const SHARED_MESSAGES_ZH_CN = readColumn(sharedTexts, 1);
export const SHARED_MESSAGES_ZH_HANT = readColumn(sharedTexts, 2);
export const SHARED_MESSAGES_KO_KR = readColumn(sharedTexts, 3);
