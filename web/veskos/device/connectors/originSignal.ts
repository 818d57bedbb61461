import { SignalState } from '../../foundation/enums/interface';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { isLinked } from './inputGroups';

/** Gives the interfaces of the device whose MAC address ends like this, as far as they are known. */
export type FindInterfacesAt = (identify: string) => readonly InterfaceRecord[] | null | undefined;

/**
 * Gives a shared input the name and signal that are reported by the device into which it is plugged. When there is no
 * data of that device, the record of the receiving device is all there is.
 */
export function takeOriginSignal(input: InterfaceRecord, findInterfacesAt: FindInterfacesAt): InterfaceRecord {
  const { identify, sourceId } = (isLinked(input) && input.linkInfo.sourceInfo) || {};
  const atOrigin = identify && findInterfacesAt(identify);
  if (!atOrigin || atOrigin.length === 0) return input;
  const origin = atOrigin.find(({ interfaceId }) => interfaceId === sourceId);
  if (!origin) return { ...input, state: SignalState.noSignal };
  const { general, state, actualThumbTiming, removeInterlace } = origin;
  return { ...input, general, state, actualThumbTiming, removeInterlace };
}
