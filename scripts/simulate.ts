import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { DEV_SERVER_ORIGIN } from '../core/config';
import { type RunProfile, readRunProfile } from '../core/runProfile';
import { getWellKnownFolder } from '../platform/wellKnownFolders';
import { SEEDED_DEVICE_COUNT } from '../simulator/model/nodes/seed';
import { type Simulator, startSimulator } from '../simulator/startSimulator';

/** Starts the simulated device service on the ports and addresses of a run. */
export async function startSimulatorFor(run: RunProfile, extraDevices = 0): Promise<Simulator> {
  const simulator = await startSimulator({
    ports: run.ports,
    pageOrigins: [DEV_SERVER_ORIGIN],
    deviceNetwork: run.deviceNetwork,
    extraDevices,
    // A crowd is for one run. It must not get into the state that the console usually starts with.
    dataFolder: extraDevices ? undefined : join(getWellKnownFolder('appData', run.folder), 'vesko-simulator'),
    password: process.env.VESKO_SIMULATOR_PASSWORD,
    warn: (line) => console.warn(`Simulator: ${line}`),
  });
  if (process.env.VESKO_SIMULATOR_SPARSE) simulator.service.faults.add({ kind: 'sparse' });
  return simulator;
}

/** The simulator on its own, until Ctrl+C. With `--devices 60` it has that many in all. */
export async function simulate(): Promise<void> {
  const { devices = SEEDED_DEVICE_COUNT } = parseArgs({ options: { devices: { type: 'string' } } }).values;
  const simulator = await startSimulatorFor(readRunProfile(), Number(devices) - SEEDED_DEVICE_COUNT);
  console.log(`The simulated device service answers at ${simulator.httpUrl} and ${simulator.httpsUrl}.`);
  console.log(`Its desk is at ${simulator.deskUrl}`);
  for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, () => void simulator.stop());
}
