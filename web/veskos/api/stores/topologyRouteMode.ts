import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { findKnownDevice } from '../../foundation/instances/currentDevice';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { logger } from '../../foundation/logging/logger';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { optimisticChange } from '../changes/optimisticChange';
import { postNodeTopologyRouteMode } from '../endpoints/nodeCards';

const findManager = () => GlobalInstances.getInstance().findDeviceManager();
const findBaseInfo = (sn: string) => findManager()?.getDeviceStoreByKey(sn, DeviceStoreKey.baseInfo);

const changeRouteMode = optimisticChange<OnOff, string>({
  read: ({ sn }) => findBaseInfo(sn)?.senderCapacityInfo?.topologyRouteMode ?? OnOff.off,

  draw(edits) {
    for (const { sn, value: topologyRouteMode } of edits) {
      const baseInfo = findBaseInfo(sn);
      if (!baseInfo) continue;
      const senderCapacityInfo = { ...baseInfo.senderCapacityInfo, topologyRouteMode };
      findManager()?.updateDeviceStoreByKey(sn, DeviceStoreKey.baseInfo, { ...baseInfo, senderCapacityInfo });
    }
  },

  send(sn, [edit]) {
    const routeMode = edit?.value ?? OnOff.off;
    const seq = tagSequence.next(DeviceReportTag.deviceBaseInfoTag);
    logger.info('setTopologyRouteMode request', { sn, routeMode, seq });
    return postNodeTopologyRouteMode({ routeMode }, { sn }, seq);
  },
});

/**
 * Sets how a device routes its topology. The mode is shown at once, and taken back when the device refuses. True when
 * the device has taken it.
 */
export async function setTopologyRouteMode(sn: string, routeMode: OnOff): Promise<boolean> {
  if (!findKnownDevice(sn)?.ip) {
    logger.info('setTopologyRouteMode: extraReqParams not found', { sn });
    return false;
  }
  return (await changeRouteMode([{ sn, id: sn, value: routeMode }])).isAccepted;
}
