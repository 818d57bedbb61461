import { mkdirSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { parseArgs } from 'node:util';
import { DEV_SERVER_ORIGIN, SMALL_DEVICE_DEV_ORIGIN } from '../core/config';
import { type RunProfile, readRunProfile, readRuntime } from '../core/runProfile';
import { getWellKnownFolder } from '../platform/wellKnownFolders';
import type { Crowd } from '../simulator/model/createSeed';
import { SEEDED_DEVICE_COUNT } from '../simulator/model/nodes/seed';
import { type Simulator, startSimulator } from '../simulator/startSimulator';
import { writeSamples } from '../simulator/writeSamples';
import { ConsoleDeviceModel } from '../web/veskos/foundation/enums/deskConfig';

const getDataFolder = (run: RunProfile) => join(getWellKnownFolder('appData', run.folder), 'vesko-simulator');

/** Starts the simulated device service on the ports and addresses of a run. */
export async function startSimulatorFor(run: RunProfile, crowd?: Crowd): Promise<Simulator> {
  // Each folder in "disks" is a removable disk that the console finds.
  mkdirSync(join(getDataFolder(run), 'disks'), { recursive: true });
  const simulator = await startSimulator({
    ports: run.ports,
    pageOrigins: [DEV_SERVER_ORIGIN, SMALL_DEVICE_DEV_ORIGIN],
    deviceNetwork: run.deviceNetwork,
    deskModel: ConsoleDeviceModel[readRuntime() as keyof typeof ConsoleDeviceModel],
    ...crowd,
    // A crowd is only for this run. It must not get into the state that the console usually starts with.
    dataFolder: crowd ? undefined : getDataFolder(run),
    password: process.env.VESKO_SIMULATOR_PASSWORD,
    warn: (line) => console.warn(`Simulator: ${line}`),
  });
  if (process.env.VESKO_SIMULATOR_SPARSE) simulator.service.faults.add({ kind: 'sparse' });
  if (process.env.VESKO_SIMULATOR_STRICT)
    for (const sn of Object.keys(simulator.service.state.devices))
      simulator.service.cause(sn, 'condition', { isStrict: true });
  return simulator;
}

/**
 * Runs the simulator on its own, until Ctrl+C. With `--devices 60` it has that many devices in all, with `--cabinets
 * 5000` a large wall, and with `--sources 5000` a switcher with that many inputs.
 */
export async function simulate(): Promise<void> {
  const options = { devices: { type: 'string' }, cabinets: { type: 'string' }, sources: { type: 'string' } } as const;
  const { devices = SEEDED_DEVICE_COUNT, cabinets = 0, sources = 0 } = parseArgs({ options }).values;
  const extraDevices = Number(devices) - SEEDED_DEVICE_COUNT;
  const crowd = { extraDevices, cabinets: Number(cabinets), sources: Number(sources) };
  const run = readRunProfile();
  const simulator = await startSimulatorFor(run, Object.values(crowd).some(Boolean) ? crowd : undefined);
  console.log(`The simulated device service runs at ${simulator.httpUrl} and ${simulator.httpsUrl}.`);
  console.log(`Its desk is at ${simulator.deskUrl}`);
  for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, () => void simulator.stop());
}

/** Writes a file of every kind that the console can import, by default onto a simulated removable disk. */
export async function writeSampleFiles(
  folder = join(getDataFolder(readRunProfile()), 'disks', 'Samples'),
): Promise<void> {
  const names = await writeSamples(resolve(folder));
  console.log(`${names.length} files are in ${resolve(folder)}.`);
}
