import type { DeviceInterface } from '../../device/settings/interfaceSetting';

/** The picture quality of an input. */
export function EffectTab(_: { record: DeviceInterface }) {
  return null;
}
