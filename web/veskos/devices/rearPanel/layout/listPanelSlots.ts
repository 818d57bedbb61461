import { isDsSet } from '../../../api/stores/deviceModelName';
import type { Description } from '../../../device/utils/xml/readers';
import { BoardModelId, ModelId } from '../../../foundation/enums/device';
import { type CardSlotLayout, type CardTemplate, cardSlotLayouts } from '../../../foundation/tables/cardSlotLayouts';
import { FIXED_SLOT_LAYOUT, MIXED_SLOT_LAYOUT_5141 } from '../../../foundation/tables/slotLayouts';
import type { SubcardRecord } from '../../../foundation/types/device';

export interface PanelSlot {
  slotId: number;
  /** The name that is printed at the slot. */
  name: string;
  /** The name of the card that belongs there, where the model's layout has one. */
  cardName?: string;
  /** The cards in the slot: none in an empty one, and two where a card sits on another. */
  cards: readonly SubcardRecord[];
  /** The connectors that form one input or output, where that is known. */
  groups?: readonly CardTemplate[];
}

interface Device {
  modelId: ModelId;
  cards: readonly SubcardRecord[];
  description: Description;
}

/** Chooses the layout of a frame, where its model has one. That of a set of the DS series differs. */
export function chooseCardSlotLayout({
  modelId,
  cards,
}: Pick<Device, 'modelId' | 'cards'>): CardSlotLayout | undefined {
  const { cardSlotLayoutA, cardSlotLayoutB, cardSlotLayoutC } = cardSlotLayouts;
  if (modelId === ModelId.Selm2) return cardSlotLayoutA;
  if (modelId !== ModelId.Fyrn2) return undefined;
  return isDsSet(cards) ? cardSlotLayoutC : cardSlotLayoutB;
}

/** Lists the slots that the device describes, or else those of its model. A card elsewhere has a slot of its own. */
export function listPanelSlots(device: Device): PanelSlot[] {
  const { modelId, cards, description } = device;
  const layout = chooseCardSlotLayout(device);
  const described = description?.slot()?.brief() ?? [];
  const ofModel = modelId === ModelId.KetlaPro ? MIXED_SLOT_LAYOUT_5141 : FIXED_SLOT_LAYOUT;
  const known = described.length > 0 ? described : (layout?.Slots ?? ofModel);

  const names = new Map<number, string>();
  for (const { index, name } of known) if (!names.has(index)) names.set(index, name);
  for (const { slotId, name } of cards) if (!names.has(slotId)) names.set(slotId, name);

  return [...names].map(([slotId, name]) => {
    const inSlot = cards.filter((card) => card.slotId === slotId && card.modelId !== BoardModelId._100000);
    const template = layout?.Slots.find(({ index }) => index === slotId)?.subcard;
    const isMeant = inSlot.some((card) => card.modelId === template?.modelId);
    const ofCard = isMeant ? { cardName: template?.name, groups: template?.connectorsGroup } : undefined;
    return { slotId, name, cards: inSlot, ...ofCard };
  });
}
