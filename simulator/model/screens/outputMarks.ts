import { reportInterfaces } from '../interfaces/reportInterfaces';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { findScreenOfOutput } from './lookups';

/** Notes in every output which screen uses it. Reports the interfaces if one of these notes was wrong. */
export function markOutputs(step: Step, device: DeviceState): void {
  let hasChanged = false;
  for (const { interfaceId, auxiliaryInfo } of device.interfaceList) {
    const name = findScreenOfOutput(device, interfaceId)?.name ?? '';
    if (name === (auxiliaryInfo.screenInfo?.name ?? '')) continue;
    // The name is set even when it is empty: the console would keep an old one in place of a missing field.
    auxiliaryInfo.screenInfo = { name };
    hasChanged = true;
  }
  if (hasChanged) reportInterfaces(step, device);
}
