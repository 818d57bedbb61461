import { SignalState } from '../../foundation/enums/interface';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { deviceManager } from '../core/DeviceManager';
import { isLinked } from './inputGroups';

/**
 * Gives a shared input the name and signal that are reported by the device into which it is plugged. When the page has
 * no data of that device, the record of the receiving device is all there is.
 */
export function withOriginSignal(input: InterfaceRecord): InterfaceRecord {
  const { identify, sourceId } = (isLinked(input) && input.linkInfo.sourceInfo) || {};
  const atOrigin = identify && deviceManager.getDeviceStoreByKeyOfMAC(identify, DeviceStoreKey.interfaceList);
  if (!atOrigin || atOrigin.length === 0) return input;
  const origin = atOrigin.find(({ interfaceId }) => interfaceId === sourceId);
  if (!origin) return { ...input, state: SignalState.noSignal };
  const { general, state, actualThumbTiming } = origin;
  return { ...input, general, state, actualThumbTiming };
}
