import { useShallow } from 'zustand/react/shallow';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import type { FormatMessage, MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { deviceManager } from '../core/DeviceManager';
import { useIsLoading } from './useIsLoading';

/**
 * Gives the text for a place that has nothing to show of these devices, or of all. While they are still being read, or
 * none of them could be, that says nothing of what they have.
 */
export function useEmptyText(
  snList?: readonly string[],
): (id: MessageId, values?: Parameters<FormatMessage>[1]) => string {
  const formatMessage = useFormatMessage();
  const all = useDeviceListStore(useShallow(({ deviceList }) => deviceList.map(({ sn }) => sn)));
  const own = snList ?? all;
  const isLoading = useIsLoading(own);
  const hasFailed = useProjectDeviceStore(
    ({ readiness }) =>
      own.length > 0 && own.every((sn) => readiness[sn]?.stage === 'failed' && deviceManager.canLoad(sn)),
  );
  const unreadId = isLoading ? 'loading' : hasFailed ? 'device-home-not-loaded-short' : undefined;
  return (id, values) => formatMessage({ id: unreadId ?? id }, values);
}
