import { DeviceXmlReader } from './DeviceXmlReader';
import { isElement } from './xmlValue';

export interface SlotBrief {
  index: number;
  /** The models of the cards that fit into the slot. */
  subCards: number[];
  name: string;
  slotType: number | undefined;
}

const MIX_CARD_NAME = 'MixCard';
const OUTPUT_SLOTS = 'OutputCardSlots';

/** Names slots by their index, and output slots by how far they are from the first one. */
const SLOT_NAMERS: Readonly<Record<string, (index: number, firstOutput: number) => string>> = {
  MainControlCardSlots: () => 'MainControl',
  MVRCardSlots: () => 'MVR',
  PowerCardSlots: () => 'Power',
  AUXCardSlots: () => 'AUX',
  BackCardSlots: () => 'Back',
  FanCardSlots: () => 'Fan',
  InputCardSlots: (index) => `IN ${index + 1}`,
  [OUTPUT_SLOTS]: (index, firstOutput) => `OUT ${index - firstOutput + 1}`,
  MixCardSlots: () => MIX_CARD_NAME,
};

export class SlotXmlReader extends DeviceXmlReader {
  /** The slot from which output cards are counted, as their connectors are. */
  get firstOutput(): number {
    const slots = this.list(OUTPUT_SLOTS).flatMap((group) => group.list('Slot'));
    return slots.length > 0 ? Math.min(...slots.map((slot) => slot.number('Index') ?? 0)) : 0;
  }

  /** Lists all slots, in the order of the document. */
  brief(): SlotBrief[] {
    const { firstOutput } = this;
    return Object.keys(isElement(this.data) ? this.data : {}).flatMap((groupKey) => {
      const nameSlot = SLOT_NAMERS[groupKey];
      return nameSlot
        ? this.list(groupKey).flatMap((group) => briefSlotGroup(group, (index) => nameSlot(index, firstOutput)))
        : [];
    });
  }
}

/** Lists the slots of a group. Either the group names the cards for all its slots, or each slot names its own. */
function briefSlotGroup(group: DeviceXmlReader, nameSlot: (index: number) => string): SlotBrief[] {
  const sharedCards = group.child('Subcards');
  return group.list('Slot').flatMap((slot) => {
    const cards = sharedCards ?? slot.child('Subcards');
    if (!cards) return [];
    const index = slot.number('Index') ?? 0;
    return {
      index,
      subCards: cards.list('Subcard').flatMap((card) => card.number('ModelId') ?? card.number('ModuleId') ?? []),
      name: sharedCards ? nameSlot(index) : MIX_CARD_NAME,
      slotType: group.number('InterfaceType'),
    };
  });
}
