import { SfpModuleKind } from '../../foundation/enums/cards';
import { readDeviceBaseInfo, readDeviceSubcardList } from '../../foundation/stores/readDeviceSections';
import { LINK_BY_BACKBOARD_MODELS, LINK_QSFP_MODELS } from '../../foundation/tables/modelLists';
import type { DeviceRecord } from '../../foundation/types/device';

const LINK_CARD = { modelId: 31104, slotId: 99 };

export function readSfpModuleKind(device: Pick<DeviceRecord, 'modelId' | 'subcards'> | undefined): SfpModuleKind {
  if (!device) return SfpModuleKind.fallback;
  if (LINK_QSFP_MODELS.includes(device.modelId)) return SfpModuleKind.pluggableQSFP;
  if (!LINK_BY_BACKBOARD_MODELS.includes(device.modelId)) return SfpModuleKind.fallback;
  const card = device.subcards.find(
    ({ modelId, slotId }) => modelId === LINK_CARD.modelId && slotId === LINK_CARD.slotId,
  );
  // Devices leave out a 0, which is the number of the soldered module.
  return card ? (card.boardId ?? SfpModuleKind.solderedCXP) : SfpModuleKind.fallback;
}

/**
 * Finds the kind of a device's SFP modules. The list of cards is newer than the cards in the device's own record, but
 * may not be loaded yet.
 */
export function getSfpModuleKind(sn: string | undefined): SfpModuleKind {
  const device = sn ? readDeviceBaseInfo(sn) : undefined;
  const cards = readDeviceSubcardList(sn ?? '');
  return readSfpModuleKind(device && cards.length > 0 ? { ...device, subcards: [...cards] } : device);
}
