import type { DeviceInterface } from '../../device/settings/interfaceSetting';

/** Which part of an input's picture is made transparent. */
export function KeyingTab(_: { record: DeviceInterface }) {
  return null;
}
