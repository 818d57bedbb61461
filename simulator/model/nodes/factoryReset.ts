import { DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { FactoryResetStatus, RestoreRetainMode } from '../../../web/veskos/foundation/enums/tasks';
import { createSeed } from '../createSeed';
import { requireFree, setStatus } from '../deviceStatus';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { goDown, RESTART_MS } from './power';
import { isExtraDevice } from './seed';
import { seedAgain } from './virtualDevices';

export const ERASE_MS = 5000;

const RESETTING = DeviceBusinessState.theDeviceIsBeingRestoredToFactoryDefaults;

/** One device goes back to its own seed. Unless its data are kept, it also leaves its project. */
export function resetDevice(step: Step & { device: DeviceState; body: { mode: RestoreRetainMode } }): void {
  const { mode } = step.body;
  const { sn } = step.device.baseInfo;
  setStatus(step, requireFree(step.device), RESETTING);
  const tell = ({ report, getDevice }: Step, status: FactoryResetStatus) =>
    report(getDevice(sn), DeviceReportTag.factoryResetProgressTag, { status });
  tell(step, FactoryResetStatus.running);

  step.later(ERASE_MS, (then) => {
    const old = then.getDevice(sn);
    if (!old.baseInfo.online) return tell(then, FactoryResetStatus.failed);
    const network = old.baseInfo.ip.replace(/\.\d+$/, '');
    const extraDevices = Object.keys(then.state.devices).filter(isExtraDevice).length;
    const seeded = old.isVirtual
      ? seedAgain(then)(old)[1]
      : createSeed(network, then.machine.files, extraDevices).devices[sn];
    if (!seeded) return tell(then, FactoryResetStatus.failed);
    const { ip, port, deviceName, projectInfo, version } = old.baseInfo;
    const isKept = mode === RestoreRetainMode.SAVE_DATA;
    const identity = isKept ? { deviceName, projectInfo } : { projectInfo: { identify: '' } };
    then.state.devices[sn] = {
      ...seeded,
      ...(isKept && { pictureList: old.pictureList, lastPictureId: old.lastPictureId }),
      baseInfo: { ...seeded.baseInfo, ip, port, version, ...identity },
    };
    tell(then, FactoryResetStatus.success);
    goDown(then, then.getDevice(sn), RESTART_MS);
  });
}
