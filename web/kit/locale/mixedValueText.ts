/** What a field shows while it stands for several things whose values differ. */
export const MIXED_VALUE_TEXT = 'Mixed';
