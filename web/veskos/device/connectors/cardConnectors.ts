import { SUBCARD_ONLINE_VALUES } from '../../foundation/enums/cards';
import { BoardModelId } from '../../foundation/enums/device';
import type { SubcardRecord } from '../../foundation/types/device';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { isLinked } from './inputGroups';

/** The number that a card gives to its first connector, where that is not 0. */
const FIRST_CONNECTOR_IDS: Readonly<Partial<Record<number, number>>> = { [BoardModelId._30983]: 7 };

/** Gives the place of a connector on its card, counted from 1. */
export const getPlaceOnCard = (connectorId: number, cardModelId: number): number =>
  connectorId - (FIRST_CONNECTOR_IDS[cardModelId] ?? 0) + 1;

/**
 * Finds the card of a model in a slot. One that has been exchanged or pulled out since gives way to what the device has
 * there now.
 */
export function findCardAt(
  cards: readonly SubcardRecord[] | undefined,
  { slotId, modelId }: Partial<Pick<SubcardRecord, 'slotId' | 'modelId'>>,
): SubcardRecord | undefined {
  const inSlot = cards?.filter((card) => card.slotId === slotId);
  return inSlot?.find((card) => card.modelId === modelId) ?? inSlot?.[0];
}

/** Whether the card of a connector is in its slot. The device lists the connector all the same. */
export function isPluggedIn(
  { interfaceIdObj: { slotId }, modelId }: Pick<InterfaceRecord, 'interfaceIdObj' | 'modelId'>,
  cards: readonly SubcardRecord[] | undefined,
): boolean {
  const card = findCardAt(cards, { slotId, modelId });
  return !card || SUBCARD_ONLINE_VALUES.includes(card.online);
}

/**
 * Lists the connectors of one card. Where a card sits on another, both are in the same slot. Inputs that other devices
 * share with this one may name slots of those.
 */
export const listCardConnectors = (
  interfaces: readonly InterfaceRecord[] | undefined,
  { slotId, modelId }: Pick<SubcardRecord, 'slotId' | 'modelId'>,
): InterfaceRecord[] =>
  interfaces?.filter((one) => one.slotId === slotId && one.modelId === modelId && !isLinked(one)) ?? [];
