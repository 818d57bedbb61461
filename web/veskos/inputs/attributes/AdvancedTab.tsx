import type { DeviceInterface } from '../../device/settings/interfaceSetting';

/** The rarely needed settings of an input. */
export function AdvancedTab(_: { record: DeviceInterface }) {
  return null;
}
