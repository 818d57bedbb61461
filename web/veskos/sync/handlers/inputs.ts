import type { LayerSourceTabLabel } from '../../foundation/enums/source';
import type { DeviceSections } from '../../foundation/stores/deviceSections';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { PanelInputRecord } from '../../foundation/types/businessSnapshot';
import type { DataChangeManager } from '../DataChangeManager';
import type { PanelDeviceChange } from '../dataChangeCommands';
import { getPictureKey } from '../payload/inputRecords';
import type { Reporter } from './reporter';

export function changeDeviceTag(manager: DataChangeManager, change: PanelDeviceChange): void {
  manager.model.seCurrentPanelDevice(change.selectDevice);
  showSources(manager, change.sourceList);
}

export function changeSignalTypeTag(
  manager: DataChangeManager,
  { signalType, sourceList }: { signalType: LayerSourceTabLabel; sourceList?: readonly PanelInputRecord[] },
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
  manager.startDataChange();
}

/** The newest picture comes first, on each tab that shows its kind. */
export function pictureImportTag(
  manager: DataChangeManager,
  { pictureId }: { pictureId: number },
  { sn }: Reporter,
): void {
  const { state } = manager;
  const key = getPictureKey({ deviceSn: sn, id: pictureId });
  state.importedPictures = [key, ...state.importedPictures.filter((other) => other !== key)];
  manager.startDataChange();
}

function showSources(manager: DataChangeManager, records: readonly PanelInputRecord[] = []): void {
  manager.state.inputs = records;
  manager.state.isCleared = false;
  manager.startDataChange();
}
