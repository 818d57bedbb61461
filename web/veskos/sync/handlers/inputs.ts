import type { LayerSourceTabLabel } from '../../foundation/enums/source';
import type { PanelInputRecord } from '../../foundation/types/businessSnapshot';
import type { DataChangeManager } from '../DataChangeManager';
import type { PanelDeviceChange } from '../dataChangeCommands';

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

function showSources(manager: DataChangeManager, records: readonly PanelInputRecord[] = []): void {
  manager.state.inputs = records;
  manager.state.isCleared = false;
  manager.startDataChange();
}
