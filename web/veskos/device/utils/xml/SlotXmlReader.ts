import { DeviceXmlReader } from './DeviceXmlReader';
import { isElement } from './xmlValue';

export interface SlotBrief {
  index: number;
  /** The models of the cards that fit into the slot. */
  subCards: number[];
  name: string;
  slotType: number | undefined;
}

type SlotNamer = (index: number) => string;

const MIX_CARD_NAME = 'MixCard';

const SLOT_NAMERS: Readonly<Record<string, SlotNamer>> = {
  MainControlCardSlots: () => 'MainControl',
  MVRCardSlots: () => 'MVR',
  PowerCardSlots: () => 'Power',
  AUXCardSlots: () => 'AUX',
  BackCardSlots: () => 'Back',
  FanCardSlots: () => 'Fan',
  InputCardSlots: (index) => `IN ${index + 1}`,
  OutputCardSlots: (index) => `OUT ${index + 1}`,
  MixCardSlots: () => MIX_CARD_NAME,
};

export class SlotXmlReader extends DeviceXmlReader {
  /** Lists all slots, in the order of the document. */
  brief(): SlotBrief[] {
    return Object.keys(isElement(this.data) ? this.data : {}).flatMap((groupKey) => {
      const nameSlot = SLOT_NAMERS[groupKey];
      return nameSlot ? this.list(groupKey).flatMap((group) => briefSlotGroup(group, nameSlot)) : [];
    });
  }
}

/** Lists the slots of a group. Either the group names the cards for all its slots, or each slot names its own. */
function briefSlotGroup(group: DeviceXmlReader, nameSlot: SlotNamer): SlotBrief[] {
  const sharedCards = group.child('Subcards');
  return group.list('Slot').flatMap((slot) => {
    const cards = sharedCards ?? slot.child('Subcards');
    if (!cards) return [];
    const index = slot.number('Index') ?? 0;
    return {
      index,
      subCards: cards.list('Subcard').map((card) => (card.number('ModelId') ?? 0) | (card.number('ModuleId') ?? 0)),
      name: sharedCards ? nameSlot(index) : MIX_CARD_NAME,
      slotType: group.number('InterfaceType'),
    };
  });
}
