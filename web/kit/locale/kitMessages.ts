import { readColumn } from './dictionary';
import kitTexts from './kitTexts.json';

export const KIT_MESSAGES_EN = readColumn(0, kitTexts);
export const KIT_MESSAGES_ZH = readColumn(1, kitTexts);
