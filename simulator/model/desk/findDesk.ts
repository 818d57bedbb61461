import type { Command } from '../command';
import { requireOnline } from '../deviceStatus';
import { refuse } from '../Refusal';
import type { DeviceState, ServiceState } from '../state';
import type { Desk } from './sections';

interface Addressed {
  state: ServiceState;
  device: DeviceState | undefined;
  headers?: Command['headers'];
}

/** The small console that a request names, or `null` for the service's own desk. Reports about a desk come from it. */
export function findDeskOwner({ device, headers }: Addressed): DeviceState | null {
  if (device?.desk) return requireOnline(device);
  // A request for a small console must not end up on the keys of the large one.
  return Number(headers?.proxy) ? refuse('device offline') : null;
}

export const findDesk = (step: Addressed): Desk => findDeskOwner(step)?.desk ?? step.state.desk;
