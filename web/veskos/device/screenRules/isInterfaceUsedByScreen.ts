import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';

/** Whether a screen puts its picture out on this connector. */
export const isInterfaceUsedByScreen = (sn: string, interfaceId: number): boolean =>
  readDeviceScreenList(sn).some(({ mosaic }) => mosaic.outputs.some((output) => output.interfaceId === interfaceId));
