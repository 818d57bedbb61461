import { useShallow } from 'zustand/react/shallow';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import type { FormatMessage, MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useIsLoading } from './useIsLoading';

/**
 * Gives the text for a place that has nothing to show of these devices, or of all. While they are still being read, that
 * says nothing of what they have.
 */
export function useEmptyText(
  snList?: readonly string[],
): (id: MessageId, values?: Parameters<FormatMessage>[1]) => string {
  const formatMessage = useFormatMessage();
  const all = useDeviceListStore(useShallow(({ deviceList }) => deviceList.map(({ sn }) => sn)));
  const isLoading = useIsLoading(snList ?? all);
  return (id, values) => formatMessage({ id: isLoading ? 'loading' : id }, values);
}
