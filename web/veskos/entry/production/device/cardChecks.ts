import { getNodeSubcardVersionMatch } from '../../../api/endpoints/productionTests';
import { getSlotName } from '../../../device/cards/describedCardNames';
import { deviceManager } from '../../../device/core/DeviceManager';
import { takesCards } from '../../../devices/rearPanel/useDevicePanelConfig';
import { SubcardPresence, SubcardType } from '../../../foundation/enums/cards';
import { OnOff } from '../../../foundation/enums/screen';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import {
  readDeviceBaseInfo,
  readDeviceInterfaceList,
  readDeviceSubcardList,
  readDeviceXml,
} from '../../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../../foundation/types/device';
import type { TestRun } from '../runner/productionTest';
import { formatProductionText } from '../runner/productionText';
import { getSubcardPresence, isCardOnline, mergeInterfacesIntoSubcards } from './interfaceTools';
import { describeOfflineCard } from './lostCards';

const MISSING_CARDS: Partial<Record<SubcardPresence, MessageId>> = {
  [SubcardPresence.noSubcard]: 'production-device-check-no-input-output-cards',
  [SubcardPresence.noInputSubcard]: 'production-device-check-no-input-card',
  [SubcardPresence.noOutputSubcard]: 'production-device-check-no-output-card',
};

/** The device under test, with its cards and what their connectors measure now. */
export function readTestedDevice(sn: string): DeviceRecord | undefined {
  const device = readDeviceBaseInfo(sn);
  return device && mergeInterfacesIntoSubcards(readDeviceInterfaceList(sn), { ...device, subcards: listCards(sn) });
}

const listCards = (sn: string) => {
  const cards = readDeviceSubcardList(sn);
  return cards.length > 0 ? [...cards] : (readDeviceBaseInfo(sn)?.subcards ?? []);
};

/**
 * Fails the test unless the cards of the device are online and of its own version, and none is missing. Nothing may be
 * set up on a device for a test before this has passed.
 */
export async function checkCards({ sn, fail, need }: TestRun): Promise<void> {
  // The report of a card that was just pulled out may have got lost.
  const isRead = await deviceManager.reloadSections(sn, [DeviceStoreKey.baseInfo]);
  if (!isRead) fail(formatProductionText({ id: 'production-test-no-answer' }));
  const device = readTestedDevice(sn);
  const nameSlot = (slotId: number) => getSlotName(slotId, readDeviceXml(sn));
  const failWith = (id: MessageId, values?: Record<string, string | number>) =>
    fail(formatProductionText({ id }, values));
  const subcards = device?.subcards ?? [];
  // A card that is offline may have lost its connectors, and is still more than a card that is missing.
  for (const card of subcards) {
    // A slot can also be listed with nothing in it.
    if (card.cardType !== SubcardType.Unkonw && !isCardOnline(card)) fail(describeOfflineCard(sn, card.slotId));
  }
  // A sender for LED walls and a small desk have no such cards.
  const missingId = takesCards(device?.modelId) && MISSING_CARDS[getSubcardPresence({ subcards })];
  if (missingId) failWith(missingId);
  for (const { slotId } of subcards.filter(isCardOnline)) {
    const { match } = await need(getNodeSubcardVersionMatch({ slotId }, { sn }));
    if (match !== OnOff.on) failWith('production-subcard-version-mismatch', { slotName: nameSlot(slotId) });
  }
}
