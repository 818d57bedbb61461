import type { SubcardRecord } from '../../foundation/types/device';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { isLinked } from './inputGroups';

/**
 * Lists the connectors of one card. Where a card sits on another, both are in the same slot. Inputs that other devices
 * share with this one may name slots of those.
 */
export const listCardConnectors = (
  interfaces: readonly InterfaceRecord[] | undefined,
  { slotId, modelId }: Pick<SubcardRecord, 'slotId' | 'modelId'>,
): InterfaceRecord[] =>
  interfaces?.filter((one) => one.slotId === slotId && one.modelId === modelId && !isLinked(one)) ?? [];
