import { readColumn } from './dictionary';
import kitTexts from './kitTexts.json';

/** What a field shows while it stands for several things whose values differ. */
export const MIXED_VALUE_TEXT = 'Mixed';

export const KIT_MESSAGES_EN = readColumn(0, kitTexts);
export const KIT_MESSAGES_ZH = readColumn(1, kitTexts);
