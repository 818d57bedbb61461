import { DEFAULT_NODE_ID } from '../../foundation/config/pageKeys';
import { SubcardType } from '../../foundation/enums/cards';
import { BoardModelId } from '../../foundation/enums/device';
import type { SubcardRecord } from '../../foundation/types/device';
import { type DeviceTarget, onlyTo, send } from '../client/send';

type Slot = Pick<SubcardRecord, 'slotId' | 'modelId' | 'cardType'> & { name?: string };

export const postVirtualClose = (sn: string) => send('POST virtual/close', { sn, body: {} });

/** Whether a slot holds a card. Cards of these two types have no name of their own. */
const holdsCard = ({ modelId, name, cardType }: Slot) =>
  modelId !== BoardModelId._100000 &&
  (Boolean(name) || cardType === SubcardType.Mix || cardType === SubcardType.Unkonw);

/** Replaces all the cards of a virtual device. */
export function putVirtualSubcards(slots: readonly Slot[], device: DeviceTarget, nodeId = DEFAULT_NODE_ID) {
  const subcards = slots.filter(holdsCard).map(({ slotId, modelId, cardType }) => ({ slotId, modelId, cardType }));
  return send('PUT virtual/subcards', { body: { nodeId, subcards }, ...onlyTo(device) });
}
