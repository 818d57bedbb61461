import { DeviceBusinessState, DeviceOnlineState } from '../../../web/veskos/foundation/enums/device';
import { seedDevice } from '../createSeed';
import type { Machine } from '../machine';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import { type Step, snapshot } from '../transact';
import { VIRTUAL_MODELS } from './deviceModels';
import { findProject } from './lookups';
import { setPresence } from './power';
import { seedNode } from './seed';

/** What the process that plays a device was started with. */
export interface VirtualIdentity {
  modelId: number;
  sn: string;
  /** The address that the device shows. Requests reach it at this computer's own. */
  ip: string;
  port: number;
  deviceName: string;
  /** The project that a new device joins. */
  projectInfo?: { identify: string };
}

/** Makes a virtual device, which has no show yet. */
function seedVirtualDevice(identity: VirtualIdentity, { files }: Machine): DeviceState {
  const { modelId, sn, ip, port, deviceName, projectInfo = { identify: '' } } = identity;
  const model =
    VIRTUAL_MODELS.find(({ baseInfo }) => baseInfo.modelId === modelId) ?? refuse(`no virtual model ${modelId}`);
  const mac = `02:00:01:00:${[port >> 8, port & 0xff].map((byte) => byte.toString(16).padStart(2, '0')).join(':')}`;
  const node = seedNode(model, { sn, ip, port, deviceName, mac, projectInfo });
  return snapshot({ ...seedDevice(node, files), isVirtual: true });
}

/** Lets in a device that a process has begun to play, with the show that the process has kept. */
export function join(step: Step, identity: VirtualIdentity, kept?: DeviceState): void {
  const { state, machine } = step;
  const { sn, ip, port } = identity;
  if (Object.hasOwn(state.devices, sn)) refuse(`${sn} is there already`);
  const seeded = seedVirtualDevice(identity, machine);
  const device = { ...seeded, ...kept };
  const { projectInfo } = device.baseInfo;
  device.baseInfo = {
    ...seeded.baseInfo,
    ...kept?.baseInfo,
    ip,
    port,
    subStatus: [],
    online: DeviceOnlineState.offline,
    projectInfo: findProject(state, projectInfo.identify) ? projectInfo : { identify: '' },
  };
  device.occupant = 'nobody';
  state.devices[sn] = device;
  setPresence(step, step.getDevice(sn), DeviceOnlineState.online, DeviceBusinessState.businessFree);
}

/** Takes a virtual device out of the network. Its show stays with the process alone. */
export function leave(step: Step, device: DeviceState): void {
  setPresence(step, device, DeviceOnlineState.offline, DeviceBusinessState.businessFree);
  delete step.state.devices[device.baseInfo.sn];
}

/** Makes a virtual device as it was when it joined for the first time. */
export const seedAgain =
  ({ machine }: Step) =>
  ({ baseInfo }: DeviceState): [string, DeviceState] => [baseInfo.sn, seedVirtualDevice(snapshot(baseInfo), machine)];
