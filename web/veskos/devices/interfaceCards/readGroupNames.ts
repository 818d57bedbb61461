import { flattenSlotConnectorGroups } from '../../device/cards/slotConnectorGroups';
import { readDeviceBaseInfo, readDeviceSubcardList } from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { chooseCardSlotLayout } from '../rearPanel/layout/listPanelSlots';

/**
 * Gives the names that are printed at the connectors of a frame: two that form one input have one name. Other devices
 * print the name of each connector itself.
 */
export function readGroupNames(sn: string): (record: InterfaceRecord) => string | undefined {
  const modelId = readDeviceBaseInfo(sn)?.modelId;
  const layout = modelId && chooseCardSlotLayout({ modelId, cards: readDeviceSubcardList(sn) });
  const names = new Map(
    (layout ? flattenSlotConnectorGroups(layout) : []).flatMap(({ name, connectors }) =>
      connectors.map(({ interfaceId }) => [interfaceId, name] as const),
    ),
  );
  return ({ slotId, modelId: card, interfaceIdObj }) => names.get(`${slotId}-${card}-${interfaceIdObj.connectorId}`);
}
