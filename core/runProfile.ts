import { homedir } from 'node:os';
import { join, resolve } from 'node:path';

/** Where one run of the console keeps its files and which ports and addresses it uses. */
export interface RunProfile {
  /** Holds the data, temp and user-data folders of the run. The ordinary run has none and uses the system's. */
  folder?: string;
  ports: {
    page: number;
    https: number;
    http: number;
    probe: number;
    relay: number;
    /** The port of the service that draws the on-screen keyboard of a hardware console. */
    keyboard: number;
    /** The port where the companion program shows its page, on this computer and on the devices. */
    companion: number;
    debugging?: number;
    /** The first port for virtual devices. A run has `PORTS_PER_RUN` of these. */
    virtualDevices: number;
  };
  /** The first three numbers of the addresses of simulated devices. */
  deviceNetwork: string;
}

export const DEFAULT_PORT = 32080;
export const UDP_VEXHUB_PORT = 5601;
/** The port where the keyboard view and the companion program meet. */
export const RELAY_PORT = 9999;
const KEYBOARD_PORT = 19990;
const COMPANION_PORT = 8000;

export const LAST_RUN_NUMBER = 240;
export const PORTS_PER_RUN = 40;
/** The first port of all runs. It lies below the ports that the systems hand out by themselves. */
const FIRST_RUN_PORT = 20000;
const FIRST_VIRTUAL_DEVICE_PORT = 10000;
const ORDINARY_VIRTUAL_DEVICE_PORT = 30000;

/**
 * The setting VESKO_RUN lets several consoles live on one machine. It is a number, which picks the ports and device
 * addresses, and optionally a colon and the folder of the run.
 */
export function readRunProfile(setting = process.env.VESKO_RUN): RunProfile {
  if (!setting) {
    return {
      ports: {
        page: DEFAULT_PORT,
        https: 19998,
        http: 19999,
        probe: UDP_VEXHUB_PORT,
        relay: RELAY_PORT,
        keyboard: KEYBOARD_PORT,
        companion: COMPANION_PORT,
        virtualDevices: ORDINARY_VIRTUAL_DEVICE_PORT,
      },
      deviceNetwork: '127.0.0',
    };
  }
  const [, digits, folder] = /^(\d+)(?::(.+))?$/.exec(setting) ?? [];
  const number = Number(digits);
  if (!(number >= 1 && number <= LAST_RUN_NUMBER)) {
    throw new Error(`VESKO_RUN must be a number from 1 to ${LAST_RUN_NUMBER}, optionally with ":" and a folder.`);
  }
  // A run has forty ports. The page server may try the first twenty, and remote debugging the last ten.
  const page = FIRST_RUN_PORT + number * PORTS_PER_RUN;
  return {
    folder: resolve(folder ?? join(homedir(), '.vesko-runs', String(number))),
    ports: {
      page,
      https: page + 20,
      http: page + 21,
      probe: page + 22,
      relay: page + 23,
      keyboard: page + 24,
      companion: page + 25,
      debugging: page + 26,
      virtualDevices: FIRST_VIRTUAL_DEVICE_PORT + number * PORTS_PER_RUN,
    },
    deviceNetwork: `127.0.${number}`,
  };
}

export const CONSOLE_RUNTIMES: readonly string[] = ['skelda', 'skeldapro', 'orlan', 'orlanpro'];

/** The setting VESKO_RUNTIME lets any computer play a hardware console, in an ordinary window. */
export function readRuntime(setting = process.env.VESKO_RUNTIME): string | undefined {
  if (!setting || CONSOLE_RUNTIMES.includes(setting)) return setting || undefined;
  throw new Error(`VESKO_RUNTIME must be one of ${CONSOLE_RUNTIMES.join(', ')}, not "${setting}".`);
}

export function getServiceAddresses(httpsPort: number) {
  const host = `127.0.0.1:${httpsPort}`;
  return {
    httpURL: `https://${host}`,
    wsURL: `wss://${host}/vesko/v1/vexhub/ws`,
    wsPTZURL: `wss://${host}/vesko/v1/vexhub/ptz/video`,
  };
}
