import { isLinked } from '../../device/connectors/inputGroups';
import { LayerSourceTabLabel } from '../../foundation/enums/source';
import type { DeviceSections } from '../../foundation/stores/deviceSections';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { PanelInputRecord } from '../../foundation/types/businessSnapshot';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { CropSourceRecord } from '../../foundation/types/source';
import type { DataChangeManager } from '../DataChangeManager';
import type { PanelDeviceChange } from '../dataChangeCommands';
import { isCropRecord, isInterfaceRecord, toCropRecord } from '../payload/inputRecords';
import { withoutInterfaces } from '../payload/mergeInterfaces';
import { dataUpdatePrecheck, type Reporter } from './reporter';

type Records = readonly PanelInputRecord[];

const INPUT_TAB = [LayerSourceTabLabel.InputSource];

export function changeDeviceTag(manager: DataChangeManager, change: PanelDeviceChange): void {
  manager.model.seCurrentPanelDevice(change.selectDevice);
  manager.model.setSignalTypeList(change.sourceTabList);
  showSources(manager, change.sourceList);
}

export function changeSignalTypeTag(
  manager: DataChangeManager,
  { signalType, sourceList }: { signalType: LayerSourceTabLabel; sourceList?: Records },
): void {
  manager.model.setSignalType(signalType);
  showSources(manager, sourceList);
}

export function isSelected13Select8MvrInterfaceTag(
  manager: DataChangeManager,
  payload: { isSelected13Select8MvrInterface: boolean },
): void {
  manager.state.isSelected13Select8MvrInterface = payload.isSelected13Select8MvrInterface;
  manager.startDataChange();
}

export function sourceBackupTag(
  manager: DataChangeManager,
  data: DeviceSections['sourceBackup'],
  { sn }: Reporter,
): void {
  manager.model.deviceManager.updateDeviceStoreByKey(sn, DeviceStoreKey.sourceBackup, data);
  if (dataUpdatePrecheck(manager, sn, INPUT_TAB)) manager.startDataChange();
}

/** Gives renamed inputs their new names. A linked input has the name of its origin instead, which the page sends. */
export function renameInputSourceTag(
  manager: DataChangeManager,
  items: readonly Pick<InterfaceRecord, 'interfaceId' | 'general'>[],
  { sn }: Reporter,
): void {
  changeShownSources(manager, sn, INPUT_TAB, (records) =>
    records.map((record) => {
      const isOwn = isInterfaceRecord(record) && !isLinked(record);
      const item = isOwn && items.find(({ interfaceId }) => interfaceId === record.id);
      return item ? { ...record, name: item.general.name } : record;
    }),
  );
}

export function deleteLinkSourceTag(manager: DataChangeManager, body: { list?: number[] }, { sn }: Reporter): void {
  changeShownSources(manager, sn, INPUT_TAB, (records) => withoutInterfaces(records, body.list ?? []));
}

/** Takes new and changed crops. */
export function interfaceCropTag(
  manager: DataChangeManager,
  crops: readonly CropSourceRecord[],
  { sn }: Reporter,
): void {
  changeShownSources(manager, sn, INPUT_TAB, (records) =>
    crops.reduce((all, crop) => withCrop(all, sn, crop), records),
  );
}

export function interfaceCropDeleteTag(
  manager: DataChangeManager,
  items: readonly { cropId: number }[],
  { sn }: Reporter,
): void {
  changeShownSources(manager, sn, INPUT_TAB, (records) =>
    records.filter((record) => !isCropRecord(record) || !items.some(({ cropId }) => cropId === record.id)),
  );
}

/**
 * Changes the sources that the keys show, which are those of one device and one tab. Any other list is not kept here:
 * the page sends it when it is asked for.
 */
export function changeShownSources(
  manager: DataChangeManager,
  sn: string,
  tabs: readonly LayerSourceTabLabel[],
  change: (records: Records) => Records,
): void {
  if (dataUpdatePrecheck(manager, sn, tabs)) showSources(manager, change(manager.state.inputs));
}

function showSources(manager: DataChangeManager, records: Records = []): void {
  manager.state.inputs = records;
  manager.state.isCleared = false;
  manager.startDataChange();
}

/** A new crop goes behind the other crops of its interface. */
function withCrop(records: Records, sn: string, crop: CropSourceRecord): Records {
  const parent = records.find((record) => isInterfaceRecord(record) && record.id === crop.cropIdObj.sourceId);
  const made = toCropRecord(sn, crop, parent);
  const oldPlace = records.findIndex((record) => isCropRecord(record) && record.id === crop.cropId);
  if (oldPlace >= 0) return records.with(oldPlace, made);
  if (!parent) return [...records, made];
  const lastPlace = records.findLastIndex((record) => record === parent || record.parentId === parent.id);
  return records.toSpliced(lastPlace + 1, 0, made);
}
