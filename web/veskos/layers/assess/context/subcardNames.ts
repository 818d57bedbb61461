import { SubcardType } from '../../../foundation/enums/cards';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { type AssessDevices, getAssessDeviceBaseInfo } from './initPayload';

const OUTPUT_SUBCARD_TYPES: readonly SubcardType[] = [SubcardType.Output, SubcardType.Sender, SubcardType.MVR];

/** Names an output card by its place among the output cards of its device, and any other card by its slot. */
export function getResourceSubcardName(devices: AssessDevices, sn: string, slotId: number): string {
  const stored = devices.getDeviceStoreByKey(sn, DeviceStoreKey.subcardList) ?? [];
  const cards = stored.length > 0 ? stored : (getAssessDeviceBaseInfo(devices, sn).subcards ?? []);
  const slots = cards
    .filter(({ cardType }) => OUTPUT_SUBCARD_TYPES.includes(cardType))
    .map((card) => card.slotId)
    .sort((a, b) => a - b);
  return slots.includes(slotId) ? `Out ${slots.indexOf(slotId) + 1}` : String(slotId);
}
