import { SfpModuleKind } from '../../foundation/enums/cards';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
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
  return card?.boardId ?? SfpModuleKind.fallback;
}

export const getSfpModuleKind = (sn: string | undefined) => readSfpModuleKind(sn ? readDeviceBaseInfo(sn) : undefined);
