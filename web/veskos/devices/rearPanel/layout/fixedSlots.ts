import type { Description } from '../../../device/utils/xml/readers';
import { SubcardOnlineState } from '../../../foundation/enums/cards';
import { ModelId } from '../../../foundation/enums/device';
import { fyrn3PanelLayout } from './fyrn3PanelLayout';
import type { PanelLayout } from './panelLayout';

/** The layouts that are known without a device, by model. */
export const builtinPanelLayouts: Readonly<Partial<Record<ModelId, PanelLayout>>> = {
  [ModelId.Fyrn3]: fyrn3PanelLayout,
};

const CARD_SLOT_GROUPS = ['AUXCardSlots', 'InputCardSlots', 'OutputCardSlots', 'MixCardSlots', 'MVRCardSlots'];
const MAIN_SLOT_GROUP = 'MainControlCardSlots';

/** Finds the slots whose card cannot be pulled out. The main control card is always one of them. */
export function getFixedSlotIndexes(description: Description): string[] {
  const slots = description?.slot();
  if (!slots) return [];
  return [...CARD_SLOT_GROUPS, MAIN_SLOT_GROUP].flatMap((group) =>
    slots
      .list(group)
      .flatMap((entry) => entry.list('Slot'))
      .flatMap((slot) => (slot.number('Pluggable') ? [] : (slot.text('Index') ?? []))),
  );
}

/** Adds the fixed slots that a device has not told of, as if their cards were pulled out. */
export function completeFixedSlots<Layout extends PanelLayout | undefined>(
  layout: Layout,
  modelId: ModelId,
  fixedSlots: readonly string[],
): Layout | PanelLayout {
  const builtin = builtinPanelLayouts[modelId];
  if (!builtin || fixedSlots.length === 0) return layout;
  const wanted = fixedSlots.map(Number);
  const fixed = structuredClone(builtin)
    .elements.filter(({ slotId }) => wanted.includes(slotId))
    .map((element) => ({ ...element, online: SubcardOnlineState.pullOut }));
  if (!layout?.elements.length) return { ...structuredClone(builtin), elements: fixed };
  const missing = fixed.filter(({ slotId }) => !layout.elements.some((element) => element.slotId === slotId));
  return missing.length === 0 ? layout : { ...structuredClone(layout), elements: [...layout.elements, ...missing] };
}
