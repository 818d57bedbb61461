import type { DeviceInterface } from '../../device/settings/interfaceSetting';

/** What an input is called, and the colours that it asks for. */
export function BasicTab(_: { record: DeviceInterface }) {
  return null;
}
