import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';
import { isVexhubInstalled } from '../app/vexhubService';
import { DEV_SERVER_ORIGIN, isDevelopment } from '../core/config';
import { type RunProfile, readRunProfile } from '../core/runProfile';
import { type LauncherMessage, QUIT_SIGNALS } from '../platform/launcher';
import type { Simulator } from '../simulator/startSimulator';
import { UdpForVexhubService } from '../utils/UdpForVexhubService';

/** A service on this machine answers within milliseconds; waiting longer would only delay every start. */
const QUICK_PROBE_MS = 200;

/**
 * Runs the shell and stays beside it until it ends. The simulator lives in this process, so that it outlasts a
 * relaunch of the shell and cannot outlast the console. Resolves to the shell's exit status.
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
      shell.send('quit' satisfies LauncherMessage, () => {});
    });
  }
  do {
    wantsRelaunch = false;
    shell = fork(join(resourcesPath, 'app/app/app.mjs'), args);
    shell.on('message', (message: LauncherMessage) => {
      if (message === 'relaunch') wantsRelaunch = true;
      // A second launch ends at once and must not take the simulator of the first with it.
      if (message === 'primary') simulator ??= startSimulator.then((start) => start?.());
    });
    [status] = await once(shell, 'close');
  } while (wantsRelaunch && !isQuitting);

  await (await simulator)?.stop();
  await devServer?.close();
  return status ?? (isQuitting ? 0 : 1);
}

/** Simulated devices never stand in for a real service, not even for one that is installed but silent. */
async function prepareSimulator(run: RunProfile) {
  if (process.env.VESKO_SIMULATOR === 'off') return undefined;
  const [{ startSimulatorFor }, answers, isInstalled] = await Promise.all([
    import('./simulate'),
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
  const { hostname, port } = new URL(DEV_SERVER_ORIGIN);
  const proxy = { '/vesko/v1/': { target: `http://127.0.0.1:${run.ports.http}`, ws: true } };
  const server = await createServer({
    configFile: 'vite.config.ts',
    server: { host: hostname, port: Number(port), strictPort: true, proxy },
  });
  return server.listen();
}
