import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { findKnownDevice } from '../../foundation/instances/currentDevice';
import { logger } from '../../foundation/logging/logger';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { updateDeviceBaseInfoField } from '../../foundation/stores/updateDeviceBaseInfoField';
import { optimisticChange } from '../changes/optimisticChange';
import { postNodeTopologyRouteMode } from '../endpoints/nodeCards';

const changeRouteMode = optimisticChange<OnOff, string>({
  read: ({ sn }) => readDeviceBaseInfo(sn)?.senderCapacityInfo?.topologyRouteMode ?? OnOff.off,

  draw(edits) {
    for (const { sn, value: topologyRouteMode } of edits) {
      const { senderCapacityInfo } = readDeviceBaseInfo(sn) ?? {};
      updateDeviceBaseInfoField(sn, 'senderCapacityInfo', { ...senderCapacityInfo, topologyRouteMode });
    }
  },

  send(sn, [edit]) {
    const routeMode = edit?.value ?? OnOff.off;
    const seq = tagSequence.next(DeviceReportTag.deviceBaseInfoTag);
    logger.info('setTopologyRouteMode request', { sn, routeMode, seq });
    return postNodeTopologyRouteMode({ routeMode }, { sn }, seq);
  },

  // The device reports the mode with its own record.
  readBack: () => undefined,
});

/**
 * Sets how a device routes its topology. The mode is shown at once, and taken back when the device refuses. Gives true
 * when the device has taken it.
 */
export async function setTopologyRouteMode(sn: string, routeMode: OnOff): Promise<boolean> {
  if (!findKnownDevice(sn)?.ip) {
    logger.info('setTopologyRouteMode: extraReqParams not found', { sn });
    return false;
  }
  return (await changeRouteMode([{ sn, id: sn, value: routeMode }])).isAccepted;
}
