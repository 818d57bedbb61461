import { isRecord } from '../../web/common/isRecord';
import type { DeviceState, ServiceState } from './state';
import { snapshot } from './transact';

// Stores settings that nothing else in the simulator depends on, and gives them back.

interface Holder {
  state: ServiceState;
  device: DeviceState | undefined;
}

/** Makes a handler that stores the body, with the device of the request or else with the service. Records add up. */
export const keep =
  (setting: string) =>
  ({ state, device, body }: Holder & { body: unknown }): void => {
    const { kept } = device ?? state;
    const before = kept[setting];
    kept[setting] = isRecord(before) && isRecord(body) ? { ...before, ...body } : (body ?? null);
  };

/** Makes a handler that answers with what `keep` has stored, laid over the first value of the setting. */
export const recall =
  <Data>(setting: string, initial: Data) =>
  ({ state, device }: Holder): Data => {
    const stored = (device ?? state).kept[setting];
    return snapshot(isRecord(initial) && isRecord(stored) ? { ...initial, ...stored } : ((stored as Data) ?? initial));
  };
