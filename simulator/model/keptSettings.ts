import { isRecord } from '../../web/common/isRecord';
import type { DeviceState, ServiceState } from './state';
import { snapshot } from './transact';

// Settings that nothing else in the simulator depends on are only stored and given back.

interface Holder {
  state: ServiceState;
  device: DeviceState | undefined;
}

/** A handler that stores the body with the device of the request, else with the service. Records add up. */
export const keep =
  (setting: string) =>
  ({ state, device, body }: Holder & { body: unknown }): void => {
    const { kept } = device ?? state;
    const before = kept[setting];
    kept[setting] = isRecord(before) && isRecord(body) ? { ...before, ...body } : (body ?? null);
  };

/** A handler that answers with what `keep` stored, laid over the setting's first value. */
export const recall =
  <Data>(setting: string, initial: Data) =>
  ({ state, device }: Holder): Data => {
    const stored = (device ?? state).kept[setting];
    return snapshot(isRecord(initial) && isRecord(stored) ? { ...initial, ...stored } : ((stored as Data) ?? initial));
  };
