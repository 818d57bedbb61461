import { changeOrTell } from '../../api/changes/changeOrTell';
import { optimisticChange } from '../../api/changes/optimisticChange';
import { type ChangeReply, failedReply } from '../../api/client/serviceReply';
import { putInterfaceRemoveInterlace } from '../../api/endpoints/interfaceTiming';
import { putNodePtp, putNodeSubcardMode } from '../../api/endpoints/nodeCards';
import { deviceManager } from '../../device/core/DeviceManager';
import { readAgain } from '../../device/reports/readReport';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceSubcardList } from '../../foundation/stores/readDeviceSections';
import type { PtpGroup, SubcardRecord } from '../../foundation/types/device';
import { type InterfaceSelectorItem, toRemoveInterlaceList } from './connectorGroups';

/** Lets the chosen connectors of a card work, and no others. */
export function putConnectorChoice(
  sn: string,
  { slotId, modelId, mode = 0 }: SubcardRecord,
  items: readonly InterfaceSelectorItem[],
): Promise<ChangeReply> {
  const { main, none } = ConnectorBackupRole;
  // A connector that serves as a copy or a backup keeps that part while it is not chosen.
  const connectors = items.map(({ interfaceId, isChecked, workMode }) => ({
    interfaceId,
    workMode: isChecked ? main : workMode === main ? none : workMode,
  }));
  return putNodeSubcardMode({ list: [{ slotId, modelId, mode, connectors }] }, { sn });
}

/** Lets the chosen connectors of a card work. Their interlacing is sent afterwards, as it needs working connectors. */
export const applyConnectorChoice = async (
  sn: string,
  card: SubcardRecord,
  items: readonly InterfaceSelectorItem[],
): Promise<boolean> =>
  (await changeOrTell(sn, () => putConnectorChoice(sn, card, items))) && applyInterlaced(sn, items);

/** Takes the interlacing out of the chosen signals, and out of no others. Only connectors that work are sent. */
export async function applyInterlaced(sn: string, items: readonly InterfaceSelectorItem[]): Promise<boolean> {
  const interlaced = toRemoveInterlaceList(items);
  return interlaced.length === 0 || changeOrTell(sn, () => putInterfaceRemoveInterlace(interlaced, { sn }));
}

/** The lowest and the highest domain, by the standard for PTP. */
export const PTP_DOMAINS = { min: 0, max: 127 };

/**
 * Finds the card with clocks in a slot. A card that sits on another has the same slot, and only one of them has clocks.
 */
const findClockCard = (sn: string, id: number | undefined) =>
  readDeviceSubcardList(sn).find(({ slotId, ptpInfo }) => slotId === id && ptpInfo);

const createPtpChange = (index: number) =>
  optimisticChange<PtpGroup>({
    read: ({ sn, id }) => findClockCard(sn, id)?.ptpInfo?.[index],
    draw(edits) {
      for (const { sn, id, value } of edits) {
        deviceManager.changeDeviceSection(sn, DeviceStoreKey.subcardList, (cards) =>
          cards.map((card) =>
            card.slotId === id && card.ptpInfo ? { ...card, ptpInfo: card.ptpInfo.with(index, value) } : card,
          ),
        );
      }
    },
    async send(sn, [edit]) {
      const card = findClockCard(sn, edit?.id);
      if (!card || !edit) return failedReply(`no clock in slot ${edit?.id}`);
      // The request replaces all settings of the clock, so those that the operator cannot change go along.
      const { syncStatus: _, masterClockId: __, timeDiff: ___, ...settings } = edit.value;
      const seq = tagSequence.next(DeviceReportTag.subcardPtpTag);
      return putNodePtp({ slotId: card.slotId, modelId: card.modelId, ...settings }, { sn, seq });
    },
    readBack(edits) {
      for (const { sn } of edits) readAgain(sn, DeviceStoreKey.subcardList);
    },
  });

/** Changes the clock of a card, which is known by its slot. Input cards have one clock, the first. */
export const changePtp = createPtpChange(0);

const changes = [changePtp];

/** Changes one of the clocks of a card, by its place in the card's list. */
export function changePtpGroup(index: number): typeof changePtp {
  const change = changes[index] ?? createPtpChange(index);
  changes[index] = change;
  return change;
}
