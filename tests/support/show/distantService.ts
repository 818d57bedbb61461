import type { RunProfile } from '../../../core/runProfile';
import type { Fault } from '../../../simulator/faults';
import type { ServiceState } from '../../../simulator/model/state';
import { CONTROL_PREFIX } from '../../../simulator/server/control';

/** Reaches the simulator of a run that lives in another process. */
export function distantService({ ports }: Pick<RunProfile, 'ports'>) {
  async function ask(method: string, path: string, body?: unknown) {
    const url = `http://127.0.0.1:${ports.http}${CONTROL_PREFIX}${path}`;
    const response = await fetch(url, { method, body: JSON.stringify(body) });
    if (!response.ok) throw new Error(`${method} ${path}: ${await response.text()}`);
    return response.json();
  }

  return {
    readState: async (): Promise<ServiceState> => (await ask('GET', 'state')).state,
    readComplaints: async (): Promise<string[]> => (await ask('GET', 'state')).complaints,
    addFault: (fault: Fault) => ask('POST', 'faults', fault),
  };
}
