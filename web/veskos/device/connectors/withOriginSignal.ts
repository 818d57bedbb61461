import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { deviceManager } from '../core/DeviceManager';
import { takeOriginSignal } from './originSignal';

/** Gives a shared input the name and signal that it has at the device into which it is plugged. */
export const withOriginSignal = (input: InterfaceRecord): InterfaceRecord =>
  takeOriginSignal(input, (identify) => deviceManager.getDeviceStoreByKeyOfMAC(identify, DeviceStoreKey.interfaceList));
