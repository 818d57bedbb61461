import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';

/** Finds the screen that puts its picture out on this connector. */
export const findScreenOnInterface = (sn: string, interfaceId: number) =>
  readDeviceScreenList(sn).find(({ mosaic }) => mosaic.outputs.some((output) => output.interfaceId === interfaceId));

export const isInterfaceUsedByScreen = (sn: string, interfaceId: number): boolean =>
  findScreenOnInterface(sn, interfaceId) !== undefined;
