import { SUBCARD_ONLINE_VALUES, VpuBorrowMode, VpuValidity } from '../../foundation/enums/cards';
import type { FormatMessage } from '../../foundation/messages/lookup';
import { AlertMessageKey, useAlertStore } from '../../foundation/stores/alerts';
import {
  readDeviceInterfaceList,
  readDeviceSubcardList,
  readDeviceVpu,
  readDeviceXml,
} from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';
import type { VpuBorrowRelation } from '../../foundation/types/deviceSettings';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { getSlotName } from './describedCardNames';

const KEY = AlertMessageKey.vpuBorrowRelationInvalid;

const alertIdOf = (sn: string, slotId: number) => `${KEY}-${sn}-${slotId}`;

/**
 * Lists the slots without a card that broke a loan. Both slots report it as broken, also the one whose card is there.
 * While the cards themselves seem to be in order, each slot that reports it counts.
 */
function listFaultySlots(sn: string, relations: readonly VpuBorrowRelation[]): number[] {
  const present = readDeviceSubcardList(sn).filter(({ online }) => SUBCARD_ONLINE_VALUES.includes(online));
  const isMissing = (slotId: number) => !present.some((card) => card.slotId === slotId);
  const faulty = relations
    .filter(({ valid }) => valid === VpuValidity.invalid)
    .flatMap(({ slotId, relatedSlotId }) => {
      const missing = [slotId, relatedSlotId].filter(isMissing);
      return missing.length > 0 ? missing : [slotId];
    });
  return [...new Set(faulty)];
}

/**
 * Warns of each slot of a device whose card is missing in a loan. The warning goes when the loan is sound again or has
 * ended.
 */
export function checkVpuBorrowRelations(
  { sn, deviceName }: Pick<DeviceRecord, 'sn' | 'deviceName'>,
  formatMessage: FormatMessage,
): void {
  const description = readDeviceXml(sn);
  if (!description?.supports('Features.Device.VPU')) return;
  const relations = readDeviceVpu(sn)?.relations;
  if (!relations) return;
  const { alertList, updataAlertList, spliceAlertList } = useAlertStore.getState();
  const faulty = listFaultySlots(sn, relations);
  const wanted = faulty.map((slotId) => alertIdOf(sn, slotId));
  for (const { id } of alertList) {
    if (id.startsWith(`${KEY}-${sn}-`) && !wanted.includes(id)) spliceAlertList({ id });
  }
  for (const slotId of faulty) {
    const id = alertIdOf(sn, slotId);
    const message = formatMessage(
      { id: 'vpu-borrow-relation-invalid' },
      { slotId: getSlotName(slotId, description), deviceName: deviceName || sn },
    );
    const onClose = () => useAlertStore.getState().removeAlertList({ id });
    updataAlertList({ id, msgKey: KEY, data: { message, type: 'warning', onClose } });
  }
}

/** Whether an output of a screen lies on a card that borrows layer resources. */
export const screenUsesBorrowedVpu = ({ mosaic, sn: mainSn }: Pick<ScreenRecord, 'mosaic' | 'sn'>): boolean =>
  mosaic.outputs.some(({ sn = mainSn, interfaceId }) => {
    const borrowing = (readDeviceVpu(sn)?.relations ?? []).filter(({ mode }) => mode === VpuBorrowMode.borrowIn);
    if (borrowing.length === 0) return false;
    const slotId = readDeviceInterfaceList(sn).find((one) => one.interfaceId === interfaceId)?.interfaceIdObj.slotId;
    return borrowing.some((relation) => relation.slotId === slotId);
  });
