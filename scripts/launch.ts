import { fork } from 'node:child_process';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { chooseHost } from '../app/chooseHost';
import { DEV_SERVER_ORIGIN, isDevelopment, SMALL_DEVICE_DEV_ORIGIN } from '../core/config';
import { type RunProfile, readRunProfile } from '../core/runProfile';
import { waitForLock } from '../platform/locks.mjs';
import { getWellKnownFolder } from '../platform/wellKnownFolders';
import { accompanyShell } from './accompanyShell';

/**
 * How long the device service is looked for at the start. A service on this machine answers within milliseconds, and
 * waiting longer would only delay every start.
 */
const QUICK_PROBE_MS = 200;

/**
 * How many calls to disks may wait side by side in the shell. The usual four are soon taken when the network drives of
 * an office are away, and then no other file could be read for a minute.
 */
const DISK_CALLS = '64';

/** Runs the shell, with what it lacks on this machine, until it ends. Resolves to its exit status. */
export async function launch(resourcesPath: string, args: string[]): Promise<number> {
  const run = readRunProfile();
  const devServer = isDevelopment() ? await startDevServer(run) : undefined;
  // While a console has this lock, or waits for it, no start builds another one over it.
  if (!devServer) void waitForLock(resourcesPath, { signal: new AbortController().signal }).catch(() => {});
  const startSimulator = prepareSimulator(run);
  const status = await accompanyShell({
    signals: process,
    outlivesTerminal: (await chooseHost()) === 'tabs',
    startShell: () =>
      fork(join(resourcesPath, 'app/app/app.mjs'), args, {
        env: { UV_THREADPOOL_SIZE: DISK_CALLS, ...process.env, ...getStandIns(run) },
      }),
    startDevices: async () => (await startSimulator)?.(),
    devicesLock: join(getWellKnownFolder('appData', run.folder), 'simulated devices'),
  });
  await devServer?.close();
  return status;
}

/** Names the stand-ins for what only a hardware console has. They work as long as a simulator answers. */
function getStandIns({ ports }: RunProfile) {
  if (process.env.VESKO_SIMULATOR === 'off') return undefined;
  return {
    VESKO_STAND_INS: dirname(fileURLToPath(import.meta.url)),
    VESKO_SIMULATOR_URL: `http://127.0.0.1:${ports.http}`,
  };
}

/**
 * Prepares the simulated devices, unless there is a real service. One that is installed but silent counts too. What
 * this needs is read while the shell starts.
 */
async function prepareSimulator(run: RunProfile) {
  if (process.env.VESKO_SIMULATOR === 'off') return undefined;
  const simulate = import('./simulate');
  const [{ UdpForVexhubService }, { isVexhubInstalled }] = await Promise.all([
    import('../utils/UdpForVexhubService'),
    import('../app/vexhubService'),
  ]);
  const answers = () =>
    UdpForVexhubService({ timeoutMs: QUICK_PROBE_MS, port: run.ports.probe }).then(
      () => true,
      () => false,
    );
  const [{ startSimulatorFor }, hasAnswered, isInstalled] = await Promise.all([
    simulate,
    answers(),
    !run.folder && isVexhubInstalled(),
  ]);
  if (isInstalled) return undefined;

  return async () => {
    // It may have been the simulator of another application, which has ended since.
    if (hasAnswered && (await answers())) return undefined;
    try {
      const simulator = await startSimulatorFor(run);
      console.log('No device service runs on this machine, so the devices are simulated.');
      console.log(`The simulated desk is at ${simulator.deskUrl}`);
      return simulator;
    } catch (error) {
      console.error(`The simulated device service could not start: ${(error as Error).message}`);
      return undefined;
    }
  };
}

async function startDevServer(run: RunProfile) {
  const { createServer } = await import('vite');
  const target = `http://127.0.0.1:${run.ports.http}`;
  const proxy = {
    '/vesko/v1/': { target, ws: true },
    '/service-pictures/': { target, rewrite: (path: string) => path.replace(/^\/service-pictures/, '') },
  };
  const serve = async (configFile: string, origin: string) => {
    const { hostname, port } = new URL(origin);
    const server = await createServer({
      configFile,
      server: { host: hostname, port: Number(port), strictPort: true, proxy },
    });
    return server.listen();
  };
  const servers = await Promise.all([
    serve('vite.config.ts', DEV_SERVER_ORIGIN),
    serve('web/orlanmini/vite.config.ts', SMALL_DEVICE_DEV_ORIGIN),
  ]);
  return { close: () => Promise.all(servers.map((server) => server.close())) };
}
