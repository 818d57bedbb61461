// Lays out the rear panel of any device from the slots, cards and sockets that it tells of.
import type { Description } from '../../../device/utils/xml/readers';
import { ConnectorPluginMode, PanelCardType, SubcardOnlineState, SubcardType } from '../../../foundation/enums/cards';
import { BoardModelId, type ModelId } from '../../../foundation/enums/device';
import { InterfaceType } from '../../../foundation/enums/interface';
import type { SubcardConnector, SubcardRecord } from '../../../foundation/types/device';
import { builtinPanelLayouts } from './fixedSlots';
import { listPanelSlots, type PanelSlot } from './listPanelSlots';
import {
  type PanelElement,
  PanelElementType,
  type PanelLayout,
  type PanelPosition,
  type PanelSize,
  type PanelSlotElement,
  toInterfaceElementId,
} from './panelLayout';
import { connectorPart, groupPart } from './panelParts';
import { getPhysicalConnectors, getPrintedRows, labelInterfaceRow } from './physicalConnectors';

/** A socket of the device itself, such as its network port. It cannot be set from the panel. */
export interface PanelSocket {
  id: string;
  type: InterfaceType;
  label: string;
}

export interface PanelSource {
  modelId: ModelId;
  cards: readonly SubcardRecord[];
  description: Description;
  isPlugin: boolean;
  sockets: readonly PanelSocket[];
}

const EDGE = 10;
const GAP = 3;
const COLUMNS = [
  { left: 16, width: 404 },
  { left: 423, width: 495 },
] as const;
const FULL_WIDTH = 902;
const CARD_HEIGHT = 95;
const HEADER_HEIGHT = 20;
const INSET = 8;
const CELL: PanelSize = { width: 42, height: 36 };
const GROUP_GAP = 6;

/** Between these heights each column is left to the fixed slots of a built-in layout. */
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

/** What stands together on a card: connectors that form one input or output, or one connector. */
interface Cluster {
  name?: string;
  kind: number;
  connectors: readonly { id: string; type: InterfaceType; label?: string; isSelectable: boolean }[];
}

const isMain = ({ slotId, cards }: PanelSlot, modelId: ModelId) =>
  cards.some((card) => card.cardType === SubcardType.Main || card.modelId === modelId) && slotId >= 99;

/** Gives nothing for a device without any card. */
export function buildPanelLayout(source: PanelSource): PanelLayout | undefined {
  const { modelId, isPlugin } = source;
  if (source.cards.length === 0) return undefined;
  const slots = listPanelSlots(source);
  const main = slots.find((slot) => isMain(slot, modelId));
  const others = slots.filter((slot) => slot !== main);
  const fixed = builtinPanelLayouts[modelId]?.elements.find(({ slotId }) => slotId === main?.slotId);

  const elements = splitIntoColumns(others).flatMap((column, at) => {
    const { left, width } = COLUMNS[at] ?? COLUMNS[0];
    let top = EDGE;
    return column.map((slot) => {
      const reserved = fixed || builtinPanelLayouts[modelId] ? RESERVED[at] : undefined;
      if (reserved && top + CARD_HEIGHT > reserved.top && top < reserved.bottom) top = reserved.bottom + GAP;
      const element = placeCard(slot, source, { left, top }, { width, height: CARD_HEIGHT });
      top += (element.size?.height ?? CARD_HEIGHT) + GAP;
      return element;
    });
  });
  const bottomOf = (list: readonly PanelSlotElement[]) =>
    Math.max(EDGE - GAP, ...list.map(({ position, size }) => (position?.top ?? 0) + (size?.height ?? 0)));
  if (main) {
    const { left } = COLUMNS[0];
    const place = fixed?.position ?? { left, top: bottomOf(elements) + GAP };
    elements.push(placeCard(main, source, place, fixed?.size ?? { width: FULL_WIDTH, height: 0 }, source.sockets));
  }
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

/** Devices of one model whose panels look alike have the same shape. It changes with the way in which panels are built. */
export const describePanelShape = ({ cards, sockets }: PanelSource): string =>
  JSON.stringify([
    1,
    cards.map(({ slotId, modelId, connectors = [] }) => [slotId, modelId, connectors.map(({ index }) => index)]),
    sockets.map(({ id }) => id),
  ]);

/** Inputs stand left and outputs right, as far as the device has both. */
function splitIntoColumns(slots: readonly PanelSlot[]): (readonly PanelSlot[])[] {
  const isOutput = ({ cards: [card] }: PanelSlot) =>
    card !== undefined && PANEL_CARD_TYPES[card.cardType] !== undefined;
  const [left, right] = [slots.filter((slot) => !isOutput(slot)), slots.filter(isOutput)];
  if (left.length > 0 && right.length > 0) return [left, right];
  const half = Math.ceil(slots.length / 2);
  return [slots.slice(0, half), slots.slice(half)];
}

function placeCard(
  slot: PanelSlot,
  { description }: PanelSource,
  position: PanelPosition,
  { width, height }: PanelSize,
  sockets: readonly PanelSocket[] = [],
): PanelSlotElement {
  // Of two cards in one slot the upper one, which has the connectors, is seen from behind.
  const card = slot.cards.find(({ connectors = [] }) => connectors.length > 0) ?? slot.cards[0];
  const clusters = card ? listClusters(card, slot, description) : [];
  const ofDevice = sockets.map(({ id, type, label }): Cluster => ({
    kind: type,
    connectors: [{ id, type, label, isSelectable: false }],
  }));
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
    position,
    size,
    supportSelect: card !== undefined,
    customElement: {
      id: String(model),
      type: PanelElementType.cardSlot,
      subType: model,
      size,
      position: { left: 0, top: 0 },
      options: {},
      elements: content.elements,
    },
  };
}

function listClusters(card: SubcardRecord, { slotId, groups }: PanelSlot, description: Description): Cluster[] {
  const { modelId, connectors = [] } = card;
  const printed = getPrintedRows(modelId);
  const labels = new Map(
    [...new Set(printed?.map(({ type }) => type))].flatMap((type) =>
      labelInterfaceRow(printed ?? [], type).map(({ index, label }) => [index, label] as const),
    ),
  );
  const left = new Map(
    (getPhysicalConnectors(modelId) ?? []).map(({ type, index }) => [index, { type, alias: undefined as string | undefined }]),
  );
  for (const { index, type, auxiliaryInfo } of connectors) left.set(index, { type, alias: auxiliaryInfo.alias });

  const take = (index: number) => {
    const connector = left.get(index);
    if (!connector) return [];
    left.delete(index);
    const { type, alias } = connector;
    const label = type === InterfaceType.Fiber_100G ? 'QSFP28' : (labels.get(index) ?? shortenAlias(alias));
    return [{ id: toInterfaceElementId(slotId, modelId, index), type, label, isSelectable: alias !== undefined }];
  };
  const joined = groups
    ? groups.map(({ name, logicGroupType, connectors: own }) => ({
        name,
        kind: logicGroupType as number,
        indexes: own.map(({ index }) => index),
      }))
    : (description?.subcard(modelId)?.groups() ?? [])
        .filter(({ position }) => position.length > 1)
        .map(({ name, InterfaceType: kind = 0, position }) => ({ name, kind, indexes: position }));

  const clusters: Cluster[] = joined.map(({ name, kind, indexes }) => ({ name, kind, connectors: indexes.flatMap(take) }));
  const singles = [...left].map(([index, { type }]): Cluster => ({ kind: type, connectors: take(index) }));
  return [...clusters, ...singles].filter((cluster) => cluster.connectors.length > 0).sort(byFirstConnector);
}

const numberOf = ({ connectors: [first] }: Cluster) => Number(first?.id.split('-').at(-1));
const byFirstConnector = (a: Cluster, b: Cluster) => numberOf(a) - numberOf(b);

/** The card is named above its connectors, so "IN 3-2" is the second there. */
const shortenAlias = (alias: SubcardConnector['auxiliaryInfo']['alias'] | undefined) => alias?.replace(/^.*\d+-(?=\d+$)/, '');

/** From left to right, in as many rows as it takes. A cluster stays in one row where it fits. */
function layOut(clusters: readonly Cluster[], width: number): { elements: PanelElement[]; height: number } {
  const roomOf = ({ connectors }: Cluster) => Math.min(connectors.length, Math.floor((width - 2 * INSET) / CELL.width));
  let [left, top] = [INSET, HEADER_HEIGHT];
  const elements = clusters.map((cluster) => {
    const columns = roomOf(cluster);
    const rows = Math.ceil(cluster.connectors.length / columns);
    const size = { width: columns * CELL.width, height: rows * CELL.height };
    if (left > INSET && left + size.width > width - INSET) [left, top] = [INSET, top + CELL.height];
    const position = { left, top };
    const isGroup = cluster.connectors.length > 1;
    left += size.width + (isGroup ? GROUP_GAP : 0);
    top += (rows - 1) * CELL.height;
    const parts = cluster.connectors.map(({ id, type, label, isSelectable }, at) =>
      connectorPart(
        id,
        type,
        isGroup ? { left: (at % columns) * CELL.width, top: Math.floor(at / columns) * CELL.height } : position,
        CELL,
        { label, supportSelect: isSelectable },
      ),
    );
    const [first] = parts;
    if (!isGroup || !first) return first;
    const numbers = cluster.connectors.map(({ id }) => id.split('-').at(-1)).join('-');
    return groupPart(`${first.id}:${numbers}`, cluster.kind, position, size, parts, {
      templateId: `${first.id.split('-').slice(1).join('-')}:${numbers}`,
      label: cluster.name,
    });
  });
  return { elements: elements.filter((element) => element !== undefined), height: top + CELL.height - HEADER_HEIGHT };
}
