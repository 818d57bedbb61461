import { InterfaceCategory } from '../../foundation/enums/interface';
import type { DeviceRecord } from '../../foundation/types/device';

/** The connectors of one category in one slot. */
export interface SlotTemplate {
  name: string;
  connectors: { interfaceId: number; index: number }[];
}

export type DeviceWithCards = Pick<DeviceRecord, 'subcards'>;

const CONNECTOR_NUMBER = /-\d+$/;

/** From the cards that are in the device, so that an exchanged card shows. */
export function getDeviceSlotData(device: DeviceWithCards | undefined) {
  const cards = device?.subcards.toSorted((a, b) => a.slotId - b.slotId) ?? [];

  const slotsOf = (label: string, category: InterfaceCategory): SlotTemplate[] =>
    cards.flatMap(({ slotId, connectors = [] }) => {
      const own = connectors.filter(({ auxiliaryInfo }) => auxiliaryInfo.connectorInfo.interfaceType === category);
      const alias = own[0]?.auxiliaryInfo.alias;
      if (own.length === 0) return [];
      return {
        // As printed on the frame: "OUT 2-1" lies in "OUT 2", whichever slot that is.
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
