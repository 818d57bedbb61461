import type { KeyboardEvent } from 'react';

/**
 * Keeps an Escape that gives up what is typed into a field from the dialog around it, which would close by the same key
 * and lose all that was entered. The views around the field still hear of it.
 */
export const keepEscape = ({ nativeEvent }: KeyboardEvent): void => nativeEvent.stopPropagation();
