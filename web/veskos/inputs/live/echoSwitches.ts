// The operator can switch off the live pictures of a whole project or of single devices. The page keeps these choices.
import { deviceManager } from '../../device/core/DeviceManager';
import {
  ECHO_MAP_NAMES,
  type EchoMapName,
  type EchoSwitches,
  readEchoSwitches,
  toEchoSwitch,
} from '../../device/echo/echoChoices';
import type { OnOff } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import { pageStorage } from '../../foundation/storage/pageStorage';
import { type Atom, createAtom } from '../../foundation/stores/atom';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';

/** @owner page */
export const projectEchoAtom = createAtom<EchoSwitches>(
  'project-echo',
  readEchoSwitches(ECHO_MAP_NAMES.projectEchoMap),
);
/** @owner page */
const deviceEchoAtom = createAtom<EchoSwitches>('device-echo', readEchoSwitches(ECHO_MAP_NAMES.deviceEchoMap));

export const getProjectEchoSwitch = (identify = '') => toEchoSwitch(projectEchoAtom.get()[identify]);

export const setProjectEchoSwitch = (identify: string, value: OnOff) =>
  keep(projectEchoAtom, ECHO_MAP_NAMES.projectEchoMap, identify, value);

export function setDeviceEchoSwitch(sn: string, value: OnOff): void {
  logger.info('video-echo 更新回显状态', { sn, status: value });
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
  void deviceManager.updateDeviceStoreByKey(
    sn,
    DeviceStoreKey.sourceEchoSwitch,
    toEchoSwitch(deviceEchoAtom.get()[sn]),
  );

function keep(atom: Atom<EchoSwitches>, name: EchoMapName, key: string, value: OnOff): void {
  atom.set({ ...atom.get(), [key]: value });
  pageStorage.setItem(name, JSON.stringify(atom.get()));
}
