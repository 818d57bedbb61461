import { useEffect, useState } from 'react';
import { isSuccess } from '../../api/client/serviceReply';
import { getNodeGenlock } from '../../api/endpoints/nodeSettings';
import { findOptionSet } from '../../device/capabilities/genlockFeatures';
import { getDeviceToken } from '../../device/core/accessToken';
import type { GenlockSourceKind } from '../../foundation/enums/synchronisation';
import type { DeviceRecord } from '../../foundation/types/device';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';

/**
 * The sync source of a primary device outside the project. The page keeps no data of such a device, so this is read
 * when the device becomes the primary one, and can only be changed in the project of that device.
 */
export function OutsideSyncSource({ device }: { device: DeviceRecord }) {
  const formatMessage = useFormatMessage();
  const { sn, nodeId, modelId, online } = device;
  const [source, setSource] = useState<GenlockSourceKind>();
  useEffect(() => {
    let isCurrent = true;
    setSource(undefined);
    async function read(): Promise<void> {
      // The console is logged in to the devices of its project only.
      await getDeviceToken(device);
      const reply = await getNodeGenlock({ nodeId }, { sn });
      if (isCurrent && isSuccess(reply)) setSource(reply.data?.genlock.type);
    }
    if (online) void read();
    return () => {
      isCurrent = false;
    };
  }, [sn, nodeId, online]);
  const name = findOptionSet(modelId)?.optionList.find(({ val }) => val === source)?.name;
  return (
    <div className="row" data-field="sync-source">
      <span className="quiet">{formatMessage({ id: 'device-info-genlock-label_source' })}</span>
      <span>{name ? formatMessage({ id: name }) : '--'}</span>
    </div>
  );
}
