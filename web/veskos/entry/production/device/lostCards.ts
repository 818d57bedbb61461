import { getSlotName } from '../../../device/cards/describedCardNames';
import { deviceManager } from '../../../device/core/DeviceManager';
import { SubcardType } from '../../../foundation/enums/cards';
import { DeviceOnlineState } from '../../../foundation/enums/device';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import {
  readDeviceBaseInfo,
  readDeviceSubcardList,
  readDeviceXml,
} from '../../../foundation/stores/readDeviceSections';
import { useBenchSession } from '../runner/benchSession';
import type { TestRun } from '../runner/productionTest';
import { formatProductionText } from '../runner/productionText';
import { isCardOnline } from './interfaceTools';

const OFFLINE_CARDS: Partial<Record<SubcardType, MessageId>> = {
  [SubcardType.Input]: 'production-device-check-input-card-no-online',
  [SubcardType.Output]: 'production-device-check-output-card-no-online',
};

/** What is said of a card that is not there, or does not answer. */
export const describeOfflineCard = (sn: string, slotId: number): string => {
  const card = readDeviceSubcardList(sn).find((one) => one.slotId === slotId);
  const id = (card && OFFLINE_CARDS[card.cardType]) ?? 'production-test-log-subcardOnlineFailed';
  return formatProductionText({ id }, { slotId: getSlotName(slotId, readDeviceXml(sn)) });
};

/**
 * Looks whether the device under test still has each card that it has had since it was scanned, and says which it has
 * not. What the device itself answers in a test is about the cards that are left.
 */
export function findLostCards(sn: string): string | undefined {
  const { sn: benchSn, slots } = useBenchSession.getState();
  const cards = readDeviceSubcardList(sn);
  // A device that is away or is being read again has no cards yet.
  if (benchSn !== sn || cards.length === 0 || readDeviceBaseInfo(sn)?.online === DeviceOnlineState.offline)
    return undefined;

  const online = cards.filter(isCardOnline).map(({ slotId }) => slotId);
  const lost = slots.filter((slotId) => !online.includes(slotId));
  if (online.some((slotId) => !slots.includes(slotId))) {
    useBenchSession.setState({ slots: [...new Set([...slots, ...online])] });
  }
  return lost.length > 0 ? lost.map((slotId) => describeOfflineCard(sn, slotId)).join(' ') : undefined;
}

const LOOK_AGAIN_MS = 500;

/**
 * Fails the test when a card is lost. Few tests would notice that by themselves. The report of a card that has come back
 * may have got lost, so the device is asked first, until the time is up.
 */
export async function needCards({ sn, fail, wait }: TestRun, limitMs = 0): Promise<void> {
  const endMs = performance.now() + limitMs;
  while (findLostCards(sn)) {
    await deviceManager.reloadSections(sn, [DeviceStoreKey.baseInfo]);
    const lost = findLostCards(sn);
    if (lost && performance.now() >= endMs) fail(lost);
    if (lost) await wait(LOOK_AGAIN_MS);
  }
}
