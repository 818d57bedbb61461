import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import { dirname, join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import { mustKeepService } from '../app/mustKeepService';
import { DEV_SERVER_ORIGIN, isDevelopment, SMALL_DEVICE_DEV_ORIGIN } from '../core/config';
import { type RunProfile, readRunProfile } from '../core/runProfile';
import { findOtherApplications } from '../core/userDataPath';
import { type LauncherMessage, QUIT_SIGNALS } from '../platform/launcher';
import { isLockHeld } from '../platform/locks';
import { getWellKnownFolder } from '../platform/wellKnownFolders';
import type { Simulator } from '../simulator/startSimulator';

/**
 * How long the device service is looked for at the start. A service on this machine answers within milliseconds, and
 * waiting longer would only delay every start.
 */
const QUICK_PROBE_MS = 200;

const LOOK_FOR_USERS_MS = 500;

/**
 * Runs the shell and stays beside it until it ends. The simulator lives in this process, so that it outlasts a
 * relaunch of the shell, and it stays for as long as another application uses it. Resolves to the shell's exit status.
 */
export async function launch(resourcesPath: string, args: string[]): Promise<number> {
  const run = readRunProfile();
  const devServer = isDevelopment() ? await startDevServer(run) : undefined;
  const startSimulator = prepareSimulator(run);
  let simulator: Promise<Simulator | undefined> | undefined;
  let shell: ChildProcess;
  let isQuitting = false;
  let wantsRelaunch: boolean;
  let status: number | null;

  for (const signal of QUIT_SIGNALS) {
    process.on(signal, () => {
      isQuitting = true;
      if (shell.connected) shell.send('quit' satisfies LauncherMessage, () => {});
    });
  }
  do {
    wantsRelaunch = false;
    shell = fork(join(resourcesPath, 'app/app/app.mjs'), args, { env: { ...process.env, ...getStandIns(run) } });
    shell.on('message', (message: LauncherMessage) => {
      if (message === 'relaunch') wantsRelaunch = true;
      // A second launch ends at once and must not take the simulator of the first with it.
      if (message === 'primary') simulator ??= startSimulator.then((start) => start?.());
    });
    [status] = await once(shell, 'close');
  } while (wantsRelaunch && !isQuitting);

  const simulated = await simulator;
  if (simulated) await waitForOtherUsers(run);
  await simulated?.stop();
  await devServer?.close();
  return status ?? (isQuitting ? 0 : 1);
}

/** Names the stand-ins for what only a hardware console has. They work as long as a simulator answers. */
function getStandIns({ ports }: RunProfile) {
  if (process.env.VESKO_SIMULATOR === 'off') return undefined;
  return {
    VESKO_STAND_INS: dirname(fileURLToPath(import.meta.url)),
    VESKO_SIMULATOR_URL: `http://127.0.0.1:${ports.http}`,
  };
}

/** Waits for other consoles: like a real service, the simulated one ends with its last. Ctrl+C ends it at once. */
async function waitForOtherUsers(run: RunProfile): Promise<void> {
  const appData = getWellKnownFolder('appData', run.folder);
  const isUsed = async () =>
    mustKeepService() || (await findOtherApplications(appData, undefined, isLockHeld)).length > 0;
  if (!(await isUsed())) return;

  console.log('Another console uses the simulated devices, so they go on. Ctrl+C ends them.');
  const interrupted = Promise.race(QUIT_SIGNALS.map((signal) => once(process, signal))).then(() => true);
  while (await isUsed()) {
    if (await Promise.race([interrupted, delay(LOOK_FOR_USERS_MS, false)])) return;
  }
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
  const [{ startSimulatorFor }, answers, isInstalled] = await Promise.all([
    simulate,
    UdpForVexhubService({ timeoutMs: QUICK_PROBE_MS, port: run.ports.probe }).then(
      () => true,
      () => false,
    ),
    !run.folder && isVexhubInstalled(),
  ]);
  if (answers || isInstalled) return undefined;

  return async () => {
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
