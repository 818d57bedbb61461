/*
 * Looks up the page's texts by id and fills in their values, in whichever language the kit's
 * settings hold. One way reads the setting afresh at each call, the other subscribes a React
 * component to it.
 */
import { useMemo } from 'react';
import type { PlaceholderValues } from '../../common/fillPlaceholders';
import { getKitSetting, useKitSetting } from '../../kit/config/kitSettings';
import { createFormatter, type Dictionary } from '../../kit/locale/dictionary';
import type { PageMessageId } from './dictionaries';

export type { PageMessageId };

/**
 * Narrows ids to those in the page's tables, so a misspelt one does not compile.
 */
export type FormatPageMessage = (descriptor: { id: PageMessageId }, values?: PlaceholderValues) => string;

function formatterFor(messages: Dictionary): FormatPageMessage {
  const format = createFormatter(messages);
  return ({ id }, values) => format(id, values);
}

/** Gives a text in the page's present language. A view takes `useFormatMessage`, which follows a change. */
export const formatMessage: FormatPageMessage = (descriptor, values) =>
  formatterFor(getKitSetting('messages'))(descriptor, values);

export function useFormatMessage(): FormatPageMessage {
  const messages = useKitSetting('messages');
  // The function stays the same between renders until the dictionary changes, so it can stand in
  // dependency lists.
  return useMemo(() => formatterFor(messages), [messages]);
}
