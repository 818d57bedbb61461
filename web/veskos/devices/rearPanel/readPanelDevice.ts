import { listCardConnectors } from '../../device/connectors/cardConnectors';
import { readDeviceInterfaceList, readDeviceSubcardList } from '../../foundation/stores/readDeviceSections';
import { toInterfaceElementId } from './layout/panelLayout';

/** Reads the cards of a device with their interfaces, each with the id of its element on the panel. */
export function readPanelDevice(sn: string) {
  const interfaces = readDeviceInterfaceList(sn);
  return {
    subcards: readDeviceSubcardList(sn).map((card) => ({
      connectors: listCardConnectors(interfaces, card).map((record) => ({
        record,
        state: record.state,
        uuid: toInterfaceElementId(record.slotId, record.modelId, record.interfaceIdObj.connectorId),
      })),
    })),
  };
}
