import { reportInterfaces } from '../interfaces/reportInterfaces';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { findScreenOfOutput } from './lookups';

/** Every output names the screen that uses it. Reports the interfaces if one of them had to be put right. */
export function markOutputs(step: Step, device: DeviceState): void {
  let hasChanged = false;
  for (const { interfaceId, auxiliaryInfo } of device.interfaceList) {
    const name = findScreenOfOutput(device, interfaceId)?.name ?? '';
    if (name === (auxiliaryInfo.screenInfo?.name ?? '')) continue;
    // The console merges the report into what it has, so a missing field would leave the old name standing.
    auxiliaryInfo.screenInfo = { name };
    hasChanged = true;
  }
  if (hasChanged) reportInterfaces(step, device);
}
