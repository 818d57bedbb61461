/*
 * Builds the id and the on or off state of a device's genlock connector from its stored sections.
 */
import { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import {
  currentDeviceManager,
  readDeviceBaseInfo,
  readDeviceSubcardList,
} from '../../foundation/stores/readDeviceSections';
import { getGenlockConnector } from '../../foundation/tables/genlockConnectors';

/** Gives the genlock connector on the device's main card, and whether a beat arrives there. */
export function describeGenlockConnector(sn: string) {
  const info = currentDeviceManager()?.getDeviceStoreByKey(sn, DeviceStoreKey.genlockInfo);
  const modelId = readDeviceBaseInfo(sn)?.modelId;
  // The main card is the one that has the same model number as the device itself.
  const main = readDeviceSubcardList(sn).find((card) => card.modelId === modelId);
  // Gives nothing until the genlock section, the device's model and its main card are all there.
  if (!main || !info || modelId === undefined) return undefined;
  return {
    customId: `${main.slotId}-${modelId}-${getGenlockConnector(modelId)}`,
    interfaceState: info.extGenlock.frame > 0 ? OnOff.on : OnOff.off,
  };
}
