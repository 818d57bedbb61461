import { freeze } from 'immer';
import { type Crowd, createSeed } from './createSeed';
import type { Files } from './machine';
import type { DeviceState, ServiceState } from './state';

interface Seed {
  state: ServiceState;
  /** Keeps in another store what the state names. */
  keptFiles: ((files: Files) => void)[];
}

/** The network in the seeds, until a service gives its own. */
const NO_NETWORK = '0.0.0';

const seeds = new Map<string, Seed>();

/**
 * The state with which a service begins. The services of a process have it in common, since making it takes longer than
 * all else at their start. It is frozen, so only `produce` gives a changed one.
 */
export function readFirstState(deviceNetwork: string, files: Files, crowd: Crowd = {}): ServiceState {
  const { extraDevices, cabinets, sources } = crowd;
  const key = [extraDevices, cabinets, sources].join();
  const seed = seeds.get(key) ?? makeSeed(files, crowd);
  seeds.set(key, seed);
  for (const keep of seed.keptFiles) keep(files);

  const connect = ({ baseInfo, ...device }: DeviceState): DeviceState => {
    return { ...device, baseInfo: { ...baseInfo, ip: baseInfo.ip.replace(NO_NETWORK, deviceNetwork) } };
  };
  const devices = Object.entries(seed.state.devices).map(([sn, device]) => [sn, connect(device)]);
  return { ...seed.state, devices: Object.fromEntries(devices) };
}

function makeSeed(files: Files, crowd: Crowd): Seed {
  const keptFiles: Seed['keptFiles'] = [];
  const state = createSeed(
    NO_NETWORK,
    {
      keep(...file) {
        keptFiles.push((others) => others.keep(...file));
        return files.keep(...file);
      },
      keepUnmade(...file) {
        keptFiles.push((others) => others.keepUnmade(...file));
        return files.keepUnmade(...file);
      },
      read: (path) => files.read(path),
    },
    crowd,
  );
  return { state: freeze(state, true), keptFiles };
}
