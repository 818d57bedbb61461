import { SignalState } from '../../foundation/enums/interface';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { deviceManager } from '../core/DeviceManager';
import { isLinked } from './deviceInputs';

/**
 * A shared input with the name and the signal that it has where it is plugged in: only that device reports them. Of a
 * device outside the project, the receiver's record is all that is known.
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
