import { DeviceWorkMode } from '../../foundation/enums/device';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { DeviceRecord } from '../../foundation/types/device';
import { type LayerEditorState, useEditorStore } from '../../layers/layerEditorStore';

const hasChoice = ({ screenEditSelectEdit }: LayerEditorState) => screenEditSelectEdit.selectScreenslist.length > 0;

function findFocusedSn(state: LayerEditorState): string | undefined {
  const { screenListModel, screenEditSelectEdit, viewScreenList } = state;
  const [guid] = hasChoice(state) ? screenEditSelectEdit.selectScreenslist : viewScreenList;
  const screen = screenListModel.find((one) => one.guid === guid);
  return (hasChoice(state) ? screen?.deviceList[0]?.sn : screen?.sn) || undefined;
}

/**
 * The device in focus while no layer says which one it is: that of the first chosen screen, else that of the first
 * screen in view. A presentation switcher is in focus only when one of its screens was chosen.
 */
export function useFocusedDeviceBaseInfo(): DeviceRecord | undefined {
  const isChosen = useEditorStore(hasChoice);
  const device = useDeviceSection(useEditorStore(findFocusedSn), DeviceStoreKey.baseInfo);
  return !isChosen && device?.mode?.workMode === DeviceWorkMode.switch ? undefined : device;
}
