import type { Body } from '../../../web/veskos/api/contract/index';
import { DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { FactoryResetStatus, ResetOptionType, RestoreRetainMode } from '../../../web/veskos/foundation/enums/tasks';
import { TimingSelect } from '../../../web/veskos/foundation/enums/timing';
import { createSeed } from '../createSeed';
import { requireFree, setStatus } from '../deviceStatus';
import { chooseTiming } from '../interfaces/chooseTiming';
import { readEdid } from '../interfaces/edid';
import { getInterface } from '../interfaces/lookups';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { goDown, RESTART_MS } from './power';
import { isExtraDevice } from './seed';
import { seedAgain } from './virtualDevices';

type Wish = Body<'POST node/factory-reset'>;

export const ERASE_MS = 5000;

const RESETTING = DeviceBusinessState.theDeviceIsBeingRestoredToFactoryDefaults;

const { reboot, ipExclude, edidExclude, picExclude } = ResetOptionType;

/** The options behind each mode, where those that are not named are off. There are none for the language. */
const MODE_OPTIONS: Readonly<Record<RestoreRetainMode, readonly ResetOptionType[]>> = {
  [RestoreRetainMode.SAVE_DATA]: [reboot, ipExclude, edidExclude, picExclude],
  [RestoreRetainMode.SAVE_IP]: [reboot, ipExclude],
  [RestoreRetainMode.CLEAR_ALL]: [reboot],
};

const listOptions = (wish: Wish) =>
  'options' in wish ? wish.options.flatMap(({ type, para }) => (para ? type : [])) : MODE_OPTIONS[wish.mode];

/** Resets one device to its own seed, but for what the options keep. */
export function resetDevice(step: Step & { device: DeviceState; body: Wish }): void {
  const options = listOptions(step.body);
  const { sn } = step.device.baseInfo;
  setStatus(step, requireFree(step.device), RESETTING);
  const tell = ({ report, getDevice }: Step, status: FactoryResetStatus) =>
    report(getDevice(sn), DeviceReportTag.factoryResetProgressTag, { status });
  tell(step, FactoryResetStatus.running);

  step.later(ERASE_MS, (then) => {
    const isDone = Boolean(then.getDevice(sn).baseInfo.online) && eraseSettings(then, sn, options);
    tell(then, isDone ? FactoryResetStatus.success : FactoryResetStatus.failed);
    if (!isDone) return;
    if (options.includes(reboot)) goDown(then, then.getDevice(sn), RESTART_MS);
    else setStatus(then, then.getDevice(sn), DeviceBusinessState.businessFree);
  });
}

/** Erases the settings of a device. Gives false when nobody knows how it left the factory. */
export function eraseSettings(step: Step, sn: string, options: readonly ResetOptionType[]): boolean {
  const old = step.getDevice(sn);
  const seeded = seedOneAgain(step, old);
  if (!seeded) return false;
  const { ip, port, deviceName, projectInfo, version, status } = old.baseInfo;
  // Pictures belong to a project, so a device that keeps its pictures stays in its project.
  const keepsPictures = options.includes(picExclude);
  const identity = keepsPictures ? { deviceName, projectInfo } : { projectInfo: { identify: '' } };
  step.state.devices[sn] = {
    ...seeded,
    ...(options.includes(ipExclude) && { networkPort: old.networkPort }),
    ...(keepsPictures && { pictureList: old.pictureList, lastPictureId: old.lastPictureId }),
    baseInfo: { ...seeded.baseInfo, ip, port, version, status, ...identity },
  };
  if (options.includes(edidExclude)) importEdids(step, step.getDevice(sn), old.edidFiles);
  return true;
}

function seedOneAgain(step: Step, device: DeviceState): DeviceState | undefined {
  const { state, machine } = step;
  if (device.isVirtual) return seedAgain(step)(device)[1];
  const { sn, ip } = device.baseInfo;
  const extraDevices = Object.keys(state.devices).filter(isExtraDevice).length;
  return createSeed(ip.replace(/\.\d+$/, ''), machine.files, { extraDevices }).devices[sn];
}

function importEdids({ machine }: Step, device: DeviceState, edidFiles: DeviceState['edidFiles']): void {
  for (const [interfaceId, path] of Object.entries(edidFiles)) {
    const bytes = machine.files.read(path);
    const record = getInterface(device, Number(interfaceId));
    if (!bytes) continue;
    chooseTiming(device, record, readEdid(bytes), TimingSelect.edidFile);
    device.edidFiles[record.interfaceId] = path;
  }
}
