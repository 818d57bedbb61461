// Lays out the rear panel of any device from the slots, cards and sockets that it tells of.
import type { Description } from '../../../device/utils/xml/readers';
import {
  CardMode,
  ConnectorPluginMode,
  PanelCardType,
  SubcardOnlineState,
  SubcardType,
} from '../../../foundation/enums/cards';
import { BoardModelId, type ModelId } from '../../../foundation/enums/device';
import type { InterfaceType } from '../../../foundation/enums/interface';
import type { SubcardRecord } from '../../../foundation/types/device';
import { type Cluster, HEADER_HEIGHT, layOut, listClusters } from './cardClusters';
import { builtinPanelLayouts } from './fixedSlots';
import { listPanelSlots, type PanelSlot } from './listPanelSlots';
import {
  type PanelElement,
  PanelElementType,
  type PanelLayout,
  type PanelPosition,
  type PanelSize,
  type PanelSlotElement,
} from './panelLayout';

/** A socket of the device itself, such as its network port. It cannot be set from the panel. */
export interface PanelSocket {
  id: string;
  type: InterfaceType;
  label: string;
  rotate?: PanelElement['rotate'];
}

export interface PanelSource {
  modelId: ModelId;
  cards: readonly SubcardRecord[];
  description: Description;
  isPlugin: boolean;
  sockets: readonly PanelSocket[];
}

/** The first slot of the main card and of the power supplies. These come after the slots for other cards. */
const FIRST_MAIN_SLOT = 99;

const EDGE = 10;
const GAP = 3;
const COLUMNS = [
  { left: 16, width: 404 },
  { left: 423, width: 495 },
] as const;
const FULL_WIDTH = 902;
const LEAST_CARD_HEIGHT = 40;

/**
 * The heights between which each column is left to the fixed slots of a built-in layout. The left one only has the
 * power supplies, which stand on the main card as soon as that is reported.
 */
const RESERVED = [
  { top: 280, bottom: 372 },
  { top: 304, bottom: 372 },
] as const;

const PANEL_CARD_TYPES: Partial<Record<SubcardType, PanelCardType>> = {
  [SubcardType.Output]: PanelCardType.output,
  [SubcardType.MVR]: PanelCardType.output,
  [SubcardType.Sender]: PanelCardType.output,
  [SubcardType.AUX]: PanelCardType.AUX,
  [SubcardType.Main]: PanelCardType.main,
};

const isMain = ({ slotId, cards }: PanelSlot, modelId: ModelId) =>
  cards.some((card) => card.cardType === SubcardType.Main || card.modelId === modelId) && slotId >= FIRST_MAIN_SLOT;

/** Builds the panel of a device. Gives nothing for a device without any card. */
export function buildPanelLayout(source: PanelSource): PanelLayout | undefined {
  const { modelId, isPlugin } = source;
  if (source.cards.length === 0) return undefined;
  const slots = listPanelSlots(source);
  const main = slots.find((slot) => isMain(slot, modelId));
  // A main card that is not there is left to the built-in layout, which knows better what it looks like.
  const others = slots.filter((slot) => slot !== main && (slot.cards.length > 0 || slot.slotId < FIRST_MAIN_SLOT));
  const builtin = builtinPanelLayouts[modelId];
  const fixed = builtin?.elements.find(({ slotId }) => slotId === main?.slotId);
  const placeMain = (place: PanelPosition, size: PanelSize) =>
    main && placeCard(main, source, place, size, source.sockets);
  const fixedMain = fixed?.position && fixed.size && placeMain(fixed.position, fixed.size);
  const fixedBottom = bottomOf(fixedMain ? [fixedMain] : []);

  const elements = splitIntoColumns(others).flatMap((column, at) => {
    const { left, width } = COLUMNS[at] ?? COLUMNS[0];
    let top = EDGE;
    return column.map((slot) => {
      const reserved = builtin && (at > 0 || !main) ? RESERVED[at] : undefined;
      // A main card with many connectors needs more than the place that is left to it.
      const reservedBottom = Math.max(reserved?.bottom ?? 0, fixedBottom);
      const element = placeCard(slot, source, { left, top }, { width, height: LEAST_CARD_HEIGHT });
      const { height = 0 } = element.size ?? {};
      if (reserved && top + height > reserved.top && top < reservedBottom) top = reservedBottom + GAP;
      const placed: PanelSlotElement = { ...element, position: { left, top } };
      top += height + GAP;
      return placed;
    });
  });
  const { left } = COLUMNS[0];
  const placedMain = fixedMain ?? placeMain({ left, top: bottomOf(elements) + GAP }, { width: FULL_WIDTH, height: 0 });
  if (placedMain) elements.push(placedMain);
  return {
    id: describePanelShape(source),
    description: '',
    supportSelect: false,
    type: 0,
    subType: modelId,
    connectorPluginMode: isPlugin ? ConnectorPluginMode.plugin_type : ConnectorPluginMode.fixed,
    size: { width: FULL_WIDTH + 32, height: bottomOf(elements) + EDGE },
    elements,
    options: {},
    position: { left: 0, top: 0 },
  };
}

const bottomOf = (list: readonly PanelSlotElement[]) =>
  Math.max(EDGE - GAP, ...list.map(({ position, size }) => (position?.top ?? 0) + (size?.height ?? 0)));

/**
 * Describes the shape of a panel. Devices of one model whose panels look alike have the same one. It changes with the
 * way in which panels are built.
 */
export const describePanelShape = ({ cards, sockets }: Pick<PanelSource, 'cards' | 'sockets'>): string =>
  JSON.stringify([
    5,
    cards.map(({ slotId, modelId, connectors = [] }) => [slotId, modelId, connectors.map(({ index }) => index)]),
    sockets.map(({ id }) => id),
  ]);

/** Puts inputs on the left and outputs on the right, as far as the device has both. */
function splitIntoColumns(slots: readonly PanelSlot[]): (readonly PanelSlot[])[] {
  const isOutput = ({ cards: [card] }: PanelSlot) =>
    card !== undefined && PANEL_CARD_TYPES[card.cardType] !== undefined;
  const [left, right] = [slots.filter((slot) => !isOutput(slot)), slots.filter(isOutput)];
  if (left.length > 0 && right.length > 0) return [left, right];
  const half = Math.ceil(slots.length / 2);
  return [slots.slice(0, half), slots.slice(half)];
}

/** Whether the device describes a card as one that sits on another. */
const isDaughterCardModel = (description: Description, modelId: number) =>
  description?.subcard(modelId)?.number('CardMode') === CardMode.DaughterCard;

function placeCard(
  slot: PanelSlot,
  { description }: PanelSource,
  position: PanelPosition,
  { width, height }: PanelSize,
  sockets: readonly PanelSocket[] = [],
): PanelSlotElement {
  // Of two cards in one slot, the upper one is seen from behind. It has the connectors.
  const card =
    slot.cards.find(({ modelId }) => isDaughterCardModel(description, modelId)) ??
    slot.cards.find(({ connectors = [] }) => connectors.length > 0) ??
    slot.cards[0];
  const clusters = card ? listClusters(card, slot, description) : [];
  const ofDevice = sockets.map(
    (socket): Cluster => ({ kind: socket.type, connectors: [{ ...socket, isSelectable: false }] }),
  );
  const content = layOut([...clusters, ...ofDevice], width);
  const size = { width, height: Math.max(height, content.height + HEADER_HEIGHT + GAP) };
  const model = card?.modelId ?? BoardModelId._100000;
  return {
    id: `${model}-${slot.slotId}`,
    type: PanelElementType.cardSlot,
    subType: model,
    slotId: slot.slotId,
    cardType: (card && PANEL_CARD_TYPES[card.cardType]) ?? PanelCardType.input,
    online: card?.online ?? SubcardOnlineState.pullOut,
    label: slot.name,
    cardName: slot.cardName,
    position,
    size,
    supportSelect: card !== undefined,
    customElement: {
      id: card?.cardType === SubcardType.Main || sockets.length > 0 ? `1-${model}` : String(model),
      type: PanelElementType.cardSlot,
      subType: model,
      size,
      position: { left: 0, top: 0 },
      options: {},
      elements: content.elements,
    },
  };
}
