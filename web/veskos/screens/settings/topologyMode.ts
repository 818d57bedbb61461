/*
 * Ties one switch to `topologyRouteMode` in the device's `senderCapacityInfo` and posts that mode
 * alone, without the rest of the capacity info.
 */
import { postNodeTopologyRouteMode } from '../../api/endpoints/nodeCards';
import { deviceSetting } from '../../device/settings/deviceSetting';
import { describeDevice, section } from '../../device/settings/section';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { findCapacityObstacle } from './ledScreenSettings';

/** The section for the topology mode. It belongs to the device and not to the screen. */
export const topologyModeSection = section({
  titleId: 'led-screen-topology-mode',
  setting: deviceSetting(DeviceStoreKey.baseInfo, 'senderCapacityInfo', {
    tag: DeviceReportTag.deviceBaseInfoTag,
    pace: 'end',
    findObstacle: ({ sn }) => findCapacityObstacle(sn),
    send(capacity, device) {
      // Without capacity info, or without a mode in it, `off` is sent, so the request always names
      // a mode. `??` steps in only for null and undefined; a mode of 0 would pass through as it
      // is.
      const routeMode = capacity?.topologyRouteMode ?? OnOff.off;
      // Logged before the request goes out, so a request that fails leaves its trace too.
      logger.info('setTopologyRouteMode request', { ...device, routeMode });
      return postNodeTopologyRouteMode({ routeMode }, device);
    },
  }),
  feature: (sender) => describeDevice(sender, 'Features.Device.TopologyRouteMode'),
  fields: [{ kind: 'switch', path: 'topologyRouteMode', labelId: 'led-screen-topology-mode' }],
});
