// The loans of layer resources between the output cards of one device.

import { changeInTurn } from '../../api/changes/changeOrTell';
import { type ChangeReply, type Failure, isSuccess } from '../../api/client/serviceReply';
import { getNodeVpuResource, postNodeVpuResource } from '../../api/endpoints/nodeSettings';
import { putScreenResourceLayer } from '../../api/endpoints/screenCommands';
import { lastingDevice } from '../../api/stores/terms';
import { getBorrowSlotIds } from '../../device/cards/borrowSlots';
import { deviceManager } from '../../device/core/DeviceManager';
import { SubcardType, VpuBorrowMode, VpuValidity } from '../../foundation/enums/cards';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { logger } from '../../foundation/logging/logger';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import {
  readDeviceInterfaceList,
  readDeviceSubcardList,
  readDeviceVpu,
} from '../../foundation/stores/readDeviceSections';
import { VPU_OUTPUT_CARD_MODELS } from '../../foundation/tables/cardModels';
import type { SubcardRecord } from '../../foundation/types/device';
import type { VpuBorrowRelation } from '../../foundation/types/deviceSettings';
import type { ScreenResources } from '../../foundation/types/layer';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useScreenStore } from '../../screens/stores/screenStore';

export interface BorrowPair {
  borrowInSlotId: number;
  borrowOutSlotId: number;
}

/** Gives one pair for each loan, of which both slots tell. */
export function toBorrowPairs(relations: readonly VpuBorrowRelation[] = []): (BorrowPair & { isValid: boolean })[] {
  const pairs = new Map<string, BorrowPair & { isValid: boolean }>();
  for (const relation of relations) {
    const pair = getBorrowSlotIds(relation);
    if (!pair) continue;
    const key = [pair.borrowInSlotId, pair.borrowOutSlotId].sort((a, b) => a - b).join('-');
    const isValid = relation.valid !== VpuValidity.invalid && (pairs.get(key)?.isValid ?? true);
    pairs.set(key, { ...(pairs.get(key) ?? pair), isValid });
  }
  return [...pairs.values()];
}

/** Makes the relations of a request. The device expects to hear of a loan from both its slots. */
export const toRelations = (pairs: readonly BorrowPair[]) =>
  pairs.flatMap(({ borrowInSlotId, borrowOutSlotId }) => [
    { slotId: borrowInSlotId, mode: VpuBorrowMode.borrowIn, relatedSlotId: borrowOutSlotId },
    { slotId: borrowOutSlotId, mode: VpuBorrowMode.borrowOut, relatedSlotId: borrowInSlotId },
  ]);

/** Reads the loans. The device also reports them, but a report may get lost. */
export async function fetchVPUBorrowRelations(sn: string): Promise<Failure | undefined> {
  const store = deviceManager.beginReading(sn, [DeviceStoreKey.vpu]);
  const reply = await getNodeVpuResource({ sn });
  if (!isSuccess(reply)) {
    logger.warn('[VPUPresenter] fetchVPUBorrowRelations failed', reply);
    return reply;
  }
  store({ vpu: reply.data });
  return undefined;
}

/** Lists the cards that can take part in a loan. */
export const listMotherCards = (cards: readonly SubcardRecord[]) =>
  cards.filter(({ cardType, modelId }) => cardType === SubcardType.Output && VPU_OUTPUT_CARD_MODELS.includes(modelId));

const listOwnScreens = (sn: string): ScreenRecord[] =>
  useScreenStore.getState().allScreen.filter(({ isSuperScreen, snList }) => !isSuperScreen && snList.includes(sn));

/** Lists the screens that have an output on the card in a slot. */
export function getMotherCardScreens(sn: string, slotId: number): ScreenRecord[] {
  const card = listMotherCards(readDeviceSubcardList(sn)).find((one) => one.slotId === slotId);
  const connectors = card?.connectors ?? [];
  const ids = readDeviceInterfaceList(sn)
    .filter(
      ({ interfaceIdObj }) =>
        interfaceIdObj.slotId === slotId && connectors.some(({ index }) => index === interfaceIdObj.connectorId),
    )
    .map(({ interfaceId }) => interfaceId);
  return listOwnScreens(sn).filter(({ mosaic, sn: mainSn }) =>
    mosaic.outputs.some((output) => (output.sn ?? mainSn) === sn && ids.includes(output.interfaceId)),
  );
}

/** Reads how the screens use the cards now. Gives the reason if the device does not say. */
export async function fetchScreenResourceData(sn: string): Promise<readonly ScreenResources[] | Failure> {
  const screens = readDeviceScreenIds(sn);
  if (screens.length === 0) return [];
  const reply = await putScreenResourceLayer(screens, { sn });
  if (isSuccess(reply)) return reply.data;
  logger.warn('[VPUPresenter] fetchScreenResourceData failed', reply);
  return reply;
}

const readDeviceScreenIds = (sn: string) =>
  (deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.screenList) ?? []).map(({ screenId }) => ({ screenId }));

/** Lists the screens whose layers use resources of the card in a slot. */
export function listScreensInNeed(sn: string, slotId: number, resources: readonly ScreenResources[]): ScreenRecord[] {
  return getMotherCardScreens(sn, slotId).filter(({ guid }) =>
    resources.some(
      (entry) =>
        entry.screenGuid === guid &&
        entry.resources.some(({ subcards }) =>
          subcards.some((card) => card.slotId === slotId && (card.usedCount > 0 || card.mainUsedCount > 0)),
        ),
    ),
  );
}

/**
 * Changes the loans as they are when the request leaves. A request names all of them, so they are read before each one,
 * also before a repetition: another console may have made a loan, and the report of that may have got lost.
 */
export async function changeLoans(
  sn: string,
  change: (pairs: BorrowPair[]) => BorrowPair[],
): Promise<Failure | undefined> {
  const device = lastingDevice(sn);
  let relations: VpuBorrowRelation[] = [];
  const failure = await changeInTurn(sn, async (): Promise<ChangeReply> => {
    const unread = await fetchVPUBorrowRelations(sn);
    if (unread) return unread;
    relations = toRelations(change(toBorrowPairs(readDeviceVpu(sn)?.relations)));
    return postNodeVpuResource({ relations }, { ...device, seq: tagSequence.next() });
  });
  if (failure) {
    logger.warn('[VPUPresenter] saveVPUBorrowRelations failed', failure);
    return failure;
  }
  // Drawn as well, so that an old report of another console does not count as news.
  deviceManager.changeDeviceSection(sn, DeviceStoreKey.vpu, (old) => old && { ...old, relations });
  await fetchVPUBorrowRelations(sn);
  return undefined;
}
