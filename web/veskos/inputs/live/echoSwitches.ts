// The operator can switch off the live pictures of a whole project or of single devices. The page keeps these choices.
import { isRecord } from '../../../common/isRecord';
import { deviceManager } from '../../device/core/DeviceManager';
import { OnOff } from '../../foundation/enums/screen';
import { pageStorage } from '../../foundation/storage/pageStorage';
import { type Atom, createAtom } from '../../foundation/stores/atom';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';

/** The choices by project id or serial number. What is missing is on. */
type Switches = Readonly<Record<string, unknown>>;

/** The names under which the two lists are kept. */
const ECHO_MAP_NAMES = { projectEchoMap: 'sourceEchoMap', deviceEchoMap: 'deviceSourceEchoMap' } as const;

export const projectEchoAtom = createAtom<Switches>('project-echo', read(ECHO_MAP_NAMES.projectEchoMap));
const deviceEchoAtom = createAtom<Switches>('device-echo', read(ECHO_MAP_NAMES.deviceEchoMap));

export const getProjectEchoSwitch = (identify = '') => toSwitch(projectEchoAtom.get()[identify]);

export const setProjectEchoSwitch = (identify: string, value: OnOff) =>
  keep(projectEchoAtom, ECHO_MAP_NAMES.projectEchoMap, identify, value);

export function setDeviceEchoSwitch(sn: string, value: OnOff): void {
  keep(deviceEchoAtom, ECHO_MAP_NAMES.deviceEchoMap, sn, value);
  restore(sn);
}

/**
 * Puts the kept choice back into a device's store whenever the device comes, since that store then begins anew. Gives
 * the function that ends it.
 */
export function followDeviceEchoSwitches(): () => void {
  deviceManager.getDeviceSNList().forEach(restore);
  return deviceManager.watchSection(DeviceStoreKey.sourceEchoSwitch, restore);
}

const restore = (sn: string) =>
  void deviceManager.updateDeviceStoreByKey(sn, DeviceStoreKey.sourceEchoSwitch, toSwitch(deviceEchoAtom.get()[sn]));

const toSwitch = (value: unknown) => (value === OnOff.off ? OnOff.off : OnOff.on);

function keep(atom: Atom<Switches>, name: string, key: string, value: OnOff): void {
  atom.set({ ...atom.get(), [key]: value });
  pageStorage.setItem(name, JSON.stringify(atom.get()));
}

function read(name: string): Switches {
  try {
    const kept: unknown = JSON.parse(pageStorage.getItem(name) ?? '{}');
    return isRecord(kept) ? kept : {};
  } catch {
    return {};
  }
}
