import { join } from 'node:path';
import { type RunProfile, readRunProfile } from '../core/runProfile';
import { getWellKnownFolder } from '../platform/wellKnownFolders';
import { type Simulator, startSimulator } from '../simulator/startSimulator';

/** Starts the simulated device service on the ports and addresses of a run. */
export function startSimulatorFor(run: RunProfile): Promise<Simulator> {
  return startSimulator({
    ports: run.ports,
    deviceNetwork: run.deviceNetwork,
    dataFolder: join(getWellKnownFolder('appData', run.folder), 'vesko-simulator'),
    password: process.env.VESKO_SIMULATOR_PASSWORD,
    warn: (line) => console.warn(`Simulator: ${line}`),
  });
}

/** The simulator on its own, until Ctrl+C. */
export async function simulate(): Promise<void> {
  const simulator = await startSimulatorFor(readRunProfile());
  console.log(`The simulated device service answers at ${simulator.httpUrl} and ${simulator.httpsUrl}.`);
  for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, () => void simulator.stop());
}
