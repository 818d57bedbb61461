import type { Setting } from '../../../kit/form/setting';
import { setTopologyRouteMode } from '../../api/stores/topologyRouteMode';
import { findDeviceObstacle, watchDevices } from '../../device/settings/deviceRules';
import { describeDevice, section } from '../../device/settings/section';
import { OnOff } from '../../foundation/enums/screen';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { findCapacityObstacle } from './ledScreenSettings';

interface Sender {
  sn: string;
}

interface TopologyMode {
  topologyRouteMode: OnOff;
}

const read = ({ sn }: Sender): TopologyMode => ({
  topologyRouteMode: readDeviceBaseInfo(sn)?.senderCapacityInfo?.topologyRouteMode ?? OnOff.off,
});

async function set(things: readonly Sender[], change: (mode: TopologyMode, sender: Sender) => TopologyMode) {
  const answers = things.map((sender) =>
    setTopologyRouteMode(sender.sn, change(read(sender), sender).topologyRouteMode),
  );
  return !(await Promise.all(answers)).includes(false);
}

/**
 * The topology mode as a setting. It belongs to the device and not to the screen, and is only switched, never dragged.
 */
const setting: Setting<Sender, TopologyMode> = {
  ...{ read, set, watch: watchDevices },
  nameOf: ({ sn }) => sn,
  findObstacle: ({ sn }) => findDeviceObstacle(sn) ?? findCapacityObstacle(sn),
  begin(things) {
    let change: Parameters<typeof set>[1] | undefined;
    return {
      move(next) {
        change = next;
        return true;
      },
      end: async () => change === undefined || set(things, change),
      cancel() {
        change = undefined;
      },
    };
  },
};

export const topologyModeSection = section({
  titleId: 'led-screen-topology-mode',
  setting,
  feature: (sender) => describeDevice(sender, 'Features.Device.TopologyRouteMode'),
  fields: [{ kind: 'switch', path: 'topologyRouteMode', labelId: 'led-screen-topology-mode' }],
});
