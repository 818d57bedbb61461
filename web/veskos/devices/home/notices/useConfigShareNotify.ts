import { useCallback, useRef } from 'react';
import { toast } from '../../../../kit/toast/toast';
import { isSuccess } from '../../../api/client/serviceReply';
import { fetchCustomKeyLocalIp } from '../../../api/endpoints/stationRequests';
import { CustomConfigStore } from '../../../desk/stores/customConfigStore';
import { ConfigShareState } from '../../../foundation/enums/deskConfig';
import { formatMessage } from '../../../foundation/messages/lookup';

export interface ConfigShareEvent {
  targetIP: string;
  sourceIP: string;
  /** The state, under the name that the service gives it. */
  statue: ConfigShareState;
  fileInfos: readonly { configName: string }[];
}

/** Gives what tells the operator that another console has sent this one a configuration of the desk. */
export function useConfigShareNotify() {
  const ownAddresses = useRef<readonly string[]>([]);
  return useCallback(async ({ targetIP, sourceIP, statue, fileInfos }: ConfigShareEvent): Promise<void> => {
    if (!targetIP || fileInfos.length === 0) return;
    // This computer may have got another address since.
    if (!ownAddresses.current.includes(targetIP)) {
      const reply = await fetchCustomKeyLocalIp();
      if (isSuccess(reply)) ownAddresses.current = reply.data?.ips ?? [];
    }
    if (!ownAddresses.current.includes(targetIP) || statue !== ConfigShareState.success) return;
    CustomConfigStore.getState().setIsReciveConfigShare(true);
    const fileName = fileInfos.map(({ configName }) => configName).join(',');
    toast.info(formatMessage({ id: 'config-share-notify' }, { fileName, sourceIP }));
  }, []);
}
