import { useMemo } from 'react';
import { type FormatMessage, formatMessage, type MessageId } from '../../../foundation/messages/lookup';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';

/**
 * Some texts of the factory exist in Chinese only. In other languages a text of the same id with `.own` stands in, so
 * that no button is empty.
 */
const withStandIns =
  (format: FormatMessage): FormatMessage =>
  ({ id }, values) =>
    format({ id }, values) || format({ id: `${id}.own` as MessageId }, values);

/** `formatMessage` for the texts of the test tool. */
export const formatProductionText: FormatMessage = withStandIns(formatMessage);

/** Gives the same function to a view, which follows a change of language. */
export function useProductionText(): FormatMessage {
  const format = useFormatMessage();
  return useMemo(() => withStandIns(format), [format]);
}
