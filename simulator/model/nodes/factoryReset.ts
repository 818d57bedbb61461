import { DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { FactoryResetStatus } from '../../../web/veskos/foundation/enums/tasks';
import { createSeed } from '../createSeed';
import { requireFree, setStatus } from '../deviceStatus';
import type { ServiceState } from '../state';
import type { Step } from '../transact';
import { goDown, RESTART_MS } from './power';
import { isExtraDevice } from './seed';
import { seedAgain } from './virtualDevices';

export const ERASE_MS = 5000;

const RESETTING = DeviceBusinessState.theDeviceIsBeingRestoredToFactoryDefaults;

/** Screens and presets span devices, so all of them go back to the seed together. Then they restart. */
export function startFactoryReset(step: Step): void {
  const devices = Object.values(step.state.devices).map(requireFree);
  // It stays so if the simulator stops before the end.
  step.state.factoryReset = FactoryResetStatus.failed;
  for (const device of devices) setStatus(step, device, RESETTING);
  reportReset(step, FactoryResetStatus.running);

  const network = devices[0]?.baseInfo.ip.replace(/\.\d+$/, '') ?? '';
  const extraDevices = Object.keys(step.state.devices).filter(isExtraDevice).length;
  step.later(ERASE_MS, (then) => {
    const seed = createSeed(network, then.machine.files, extraDevices);
    const virtual = Object.values(then.state.devices).filter(({ isVirtual }) => isVirtual);
    Object.assign(then.state, seed, { factoryReset: FactoryResetStatus.success });
    then.state.devices = { ...seed.devices, ...Object.fromEntries(virtual.map(seedAgain(then))) };
    reportReset(then, FactoryResetStatus.success);
    for (const device of Object.values(then.state.devices)) goDown(then, device, RESTART_MS);
  });
}

export function readFactoryReset({ devices, factoryReset }: ServiceState): FactoryResetStatus | undefined {
  const isRunning = Object.values(devices).some(({ baseInfo }) => baseInfo.status === RESETTING);
  return isRunning ? FactoryResetStatus.running : factoryReset;
}

function reportReset({ state, report }: Step, status: FactoryResetStatus): void {
  for (const device of Object.values(state.devices))
    report(device, DeviceReportTag.factoryResetProgressTag, { status });
}
