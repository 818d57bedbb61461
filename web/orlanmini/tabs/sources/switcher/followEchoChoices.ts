import { ECHO_MAP_NAMES, readEchoSwitches, toEchoSwitch } from '../../../../veskos/device/echo/echoChoices';
import { OnOff } from '../../../../veskos/foundation/enums/screen';
import type { DeviceRecord } from '../../../../veskos/foundation/types/device';
import { type SwitcherState, useSwitcherStore } from './switcherStore';

/**
 * Follows what the operator chooses at the console about live pictures. Whoever switches them off there, to spare the
 * network, means this page too. Gives the function that ends it.
 */
export function followEchoChoices(): () => void {
  const read = () =>
    useSwitcherStore.setState({
      echoChoices: {
        projects: readEchoSwitches(ECHO_MAP_NAMES.projectEchoMap),
        devices: readEchoSwitches(ECHO_MAP_NAMES.deviceEchoMap),
      },
    });
  // The browser tells a page only of what other pages store.
  const note = ({ key }: StorageEvent) => {
    if (key === null || Object.values<string>(ECHO_MAP_NAMES).includes(key)) read();
  };
  read();
  globalThis.addEventListener?.('storage', note);
  return () => globalThis.removeEventListener?.('storage', note);
}

/** Whether the operator wants the live pictures of a device. */
export function getEchoState(
  device: Pick<DeviceRecord, 'sn' | 'projectInfo'> | undefined,
  { projects, devices }: SwitcherState['echoChoices'],
): OnOff {
  if (!device) return OnOff.on;
  const choices = [projects[device.projectInfo.identify], devices[device.sn]];
  return choices.map(toEchoSwitch).includes(OnOff.off) ? OnOff.off : OnOff.on;
}
