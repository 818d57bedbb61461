/** Stands in place of a value that is absent. */
export const EMPTY_VALUE_TEXT = '--';
