import { withoutChange } from '../../../kit/form/withoutChange';
import { type ChangeReply, failedReply } from '../../api/client/serviceReply';
import { putInterfaceRemoveInterlace } from '../../api/endpoints/interfaceTiming';
import { postNodeFec, putNodePtp, putNodeSubcardMode } from '../../api/endpoints/nodeCards';
import { sendInterfaces } from '../../device/connectors/confirmInterface';
import { changeUntilShown } from '../../device/core/confirmOnDevices';
import { deviceManager } from '../../device/core/DeviceManager';
import { valueSetting } from '../../device/settings/valueSetting';
import { findInterface } from '../../device/timing/connectorLabel';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceSubcardList } from '../../foundation/stores/readDeviceSections';
import type { PtpGroup, SubcardRecord } from '../../foundation/types/device';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import { type InterfaceSelectorGroup, type InterfaceSelectorItem, toRemoveInterlaceList } from './connectorGroups';

/** Lets the chosen connectors of a card work, and no others. */
export function putConnectorChoice(
  device: { sn: string },
  { slotId, modelId, mode = 0 }: SubcardRecord,
  items: readonly InterfaceSelectorItem[],
): Promise<ChangeReply> {
  const { main, none } = ConnectorBackupRole;
  // A connector that serves as a copy or a backup keeps that part while it is not chosen.
  const connectors = items.map(({ interfaceId, isChecked, workMode }) => ({
    interfaceId,
    workMode: isChecked ? main : workMode === main ? none : workMode,
  }));
  return putNodeSubcardMode({ list: [{ slotId, modelId, mode, connectors }] }, device);
}

/** Lets the chosen connectors of a card work. Their interlacing is sent afterwards, as it needs working connectors. */
export async function applyConnectorChoice(
  sn: string,
  card: SubcardRecord,
  groups: readonly Pick<InterfaceSelectorGroup, 'selectNum' | 'selectorList'>[],
): Promise<boolean> {
  const read = (item: InterfaceSelectorItem): InterfaceSelectorItem => {
    const { auxiliaryInfo, removeInterlace } = findInterface(sn, item.interfaceId) ?? {};
    const workMode = auxiliaryInfo?.connectorInfo.workMode ?? item.workMode;
    const isInterlace = removeInterlace?.enable === OnOff.on;
    return { ...item, workMode, isChecked: workMode === ConnectorBackupRole.main, isInterlace };
  };
  const opened = groups.map(({ selectorList }) => selectorList.map(read));
  // A request names all connectors of the card, and another console may have chosen some of them since. Where only some
  // can work, both choices together may be too many or too few, so the one made here goes as a whole.
  const build = () =>
    groups.flatMap(({ selectNum, selectorList }, group) => {
      const before = (at: number) => opened[group]?.[at] as InterfaceSelectorItem;
      const isEdited = (item: InterfaceSelectorItem, at: number) => item.isChecked !== before(at).isChecked;
      if (selectNum > 0 && selectorList.some(isEdited)) return selectorList;
      return selectorList.map((item, at) => (isEdited(item, at) ? item : withoutChange(read(item), item, before(at))));
    });
  const isShown = () => build().every((item) => read(item).isChecked === item.isChecked);
  const send = (device: { sn: string }) => putConnectorChoice(device, card, build());
  return (await changeUntilShown(sn, DeviceStoreKey.interfaceList, send, isShown)) && applyInterlaced(sn, build());
}

/** Takes the interlacing out of the chosen signals, and out of no others. Only connectors that work are sent. */
export async function applyInterlaced(sn: string, items: readonly InterfaceSelectorItem[]): Promise<boolean> {
  const interlaced = toRemoveInterlaceList(items);
  return interlaced.length === 0 || sendInterfaces(sn, interlaced, putInterfaceRemoveInterlace);
}

/** The lowest and the highest domain, by the standard for PTP. */
export const PTP_DOMAINS = { min: 0, max: 127 };

/**
 * Finds a clock by the slot of its card and its place in the card's list. A card that sits on another has the same slot,
 * and only one of them has clocks.
 */
function findClock({ sn, id }: DeviceKey<string>) {
  const [slot, index = 0] = id.split(' ').map(Number);
  const card = readDeviceSubcardList(sn).find(({ slotId, ptpInfo }) => slotId === slot && ptpInfo);
  return { card, index, clock: card?.ptpInfo?.[index] };
}

const changeClock = valueSetting<PtpGroup, string>({
  source: DeviceStoreKey.subcardList,
  tag: DeviceReportTag.subcardPtpTag,
  isSentAlone: true,
  read: (key) => findClock(key).clock,
  draw(edits) {
    for (const edit of edits) {
      const { card: own, index } = findClock(edit);
      deviceManager.changeDeviceSection(edit.sn, DeviceStoreKey.subcardList, (cards) =>
        cards.map((card) =>
          card === own && card.ptpInfo ? { ...card, ptpInfo: card.ptpInfo.with(index, edit.value) } : card,
        ),
      );
    }
  },
  async send([edit], device) {
    const { card } = findClock(edit);
    if (!card) return failedReply('no such clock');
    // The request replaces all settings of the clock, so those that the operator cannot change go along.
    const { syncStatus: _, masterClockId: __, timeDiff: ___, ...settings } = edit.value;
    return putNodePtp({ slotId: card.slotId, modelId: card.modelId, ...settings }, device);
  },
});

/** Changes a clock of the card in a slot. Input cards have one, the first. */
export const changePtp = (sn: string, slotId: number, change: Partial<PtpGroup>, index = 0) =>
  changeClock([{ sn, id: `${slotId} ${index}` }], (clock) => ({ ...clock, ...change }));

type CardId = Pick<SubcardRecord, 'slotId' | 'modelId'>;

/** Switches the error correction of a card, with which packets carry what it takes to repair lost ones. */
export function changeFec(sn: string, { slotId, modelId }: CardId, fecEnable: OnOff): Promise<boolean> {
  const isShown = (card: SubcardRecord) =>
    card.slotId === slotId && card.modelId === modelId && (card.fecEnable ?? OnOff.off) === fecEnable;
  return changeUntilShown(
    sn,
    DeviceStoreKey.subcardList,
    (device) => postNodeFec({ slotId, modelId, fecEnable }, device),
    () => readDeviceSubcardList(sn).some(isShown),
  );
}
