import { InterfaceCategory } from '../../foundation/enums/interface';
import type { DeviceRecord } from '../../foundation/types/device';

/** The connectors of one category in one slot. */
export interface SlotTemplate {
  name: string;
  connectors: { interfaceId: number; index: number }[];
}

const CONNECTOR_NUMBER = /-\d+$/;

/**
 * Lists the slots of a device with their connectors, by category. The lists are made from the cards that are plugged
 * in, so they follow when a card is exchanged.
 */
export function getDeviceSlotData(device: Pick<DeviceRecord, 'subcards'> | undefined) {
  const cards = device?.subcards.toSorted((a, b) => a.slotId - b.slotId) ?? [];

  const slotsOf = (label: string, category: InterfaceCategory): SlotTemplate[] =>
    cards.flatMap(({ slotId, connectors = [] }) => {
      const own = connectors.filter(({ auxiliaryInfo }) => auxiliaryInfo.connectorInfo.interfaceType === category);
      const alias = own[0]?.auxiliaryInfo.alias;
      if (own.length === 0) return [];
      return {
        // The slot gets the name that is printed on the device: the connector "OUT 2-1" belongs to "OUT 2", whatever
        // the number of the slot.
        name: alias && CONNECTOR_NUMBER.test(alias) ? alias.replace(CONNECTOR_NUMBER, '') : `${label} ${slotId + 1}`,
        connectors: own.map(({ interfaceId, index }) => ({ interfaceId, index })),
      };
    });

  return {
    inputSlotData: slotsOf('IN', InterfaceCategory.Input),
    outputSlotData: slotsOf('OUT', InterfaceCategory.Output),
    MVRSlotData: slotsOf('MVR', InterfaceCategory.MVR),
    OPTSlotData: slotsOf('OPT', InterfaceCategory.OPT),
    AUXSlotData: slotsOf('AUX', InterfaceCategory.AUX),
  };
}
