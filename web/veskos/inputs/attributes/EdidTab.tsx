import type { DeviceInterface } from '../../device/settings/interfaceSetting';

/** The timing that an input asks its source for. */
export function EdidTab(_: { record: DeviceInterface }) {
  return null;
}
