import { readDeviceInterfaceList, readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import { getSentOutputId } from '../connectors/getSentOutputId';

/** Finds the screen that puts its picture out on this connector, if only as the copy of another. */
export function findScreenOnInterface(sn: string, interfaceId: number) {
  const record = readDeviceInterfaceList(sn).find((one) => one.interfaceId === interfaceId);
  const sentId = record ? getSentOutputId(record) : interfaceId;
  return readDeviceScreenList(sn).find(({ mosaic }) => mosaic.outputs.some((output) => output.interfaceId === sentId));
}

export const isInterfaceUsedByScreen = (sn: string, interfaceId: number): boolean =>
  findScreenOnInterface(sn, interfaceId) !== undefined;
