/*
 * Decides which frames, tags and buttons the canvas shows around each screen in view. The guids
 * are resolved against the editor's screen list, and each screen found is judged by its type, its
 * features and the work mode of its first device. The result is a snapshot of the stores at the
 * time of the call.
 */
import { isControllerDisplayDevice } from '../../device/capabilities/controllerDisplay';
import { isSwitchModeScreen } from '../../device/capabilities/deviceState';
import { getScreenFeatureSupport } from '../../device/capabilities/screenFeatures';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { DeviceWorkMode } from '../../foundation/enums/device';
import { ScreenType } from '../../foundation/enums/screen';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useEditorStore } from '../../layers/layerEditorStore';

export interface ScreenViewConfig {
  showScreenName: boolean;
  showActiveBorder: boolean;
  showPGMPVMTag: boolean;
  showFullscreenButton: boolean;
  showPGMEdit: boolean;
  /** Whether the programme can be captured as a still picture. */
  showLayerCapture: boolean;
  dragLayerEnabled: boolean;
}

const { splicer, splicerAndCtrl, ByPass } = DeviceWorkMode;

/** What the canvas shows around each of these screens, by guid. */
export function getScreenViewOptions(guids = useEditorStore.getState().viewScreenList): Map<string, ScreenViewConfig> {
  const { screenListModel } = useEditorStore.getState();
  // Duplicates go first, so that one screen named twice does not count as its own neighbour. A
  // guid without a screen gets no entry in the map.
  const distinct = [...new Set(guids)];
  const screens = distinct.flatMap((guid) => findScreenByGuid(guid, screenListModel) ?? []);
  return new Map(screens.map((screen) => [screen.guid, toViewOptions(screen, distinct.length > 1)]));
}

function toViewOptions(screen: ScreenRecord, hasNeighbours: boolean): ScreenViewConfig {
  // A screen without devices has no mode. It then counts as editable, because only ByPass rules
  // that out.
  const mode = screen.deviceList[0]?.workMode;
  const { PGMEdit, capture } = getScreenFeatureSupport(screen.sn, screen.type);
  // A multiviewer and a screen without outputs have no programme to edit or capture.
  const carriesShow = screen.type !== ScreenType.MVR && screen.type !== ScreenType.null;
  const isEditable = mode !== ByPass;
  // For example, an LED screen on a splicer has no fullscreen button when it is alone in view, but
  // gets one beside a second screen. Its programme edit button is missing where the device has the
  // PGMEdit feature.
  return {
    showScreenName: isSwitchModeScreen({ screen }),
    showActiveBorder:
      isEditable &&
      (carriesShow || mode === DeviceWorkMode.switch || isControllerDisplayDevice(readDeviceBaseInfo(screen.sn))),
    showPGMPVMTag: mode === DeviceWorkMode.switch,
    showFullscreenButton: isEditable && (hasNeighbours || (carriesShow && mode !== splicer)),
    showPGMEdit: carriesShow && !(PGMEdit && (mode === splicer || mode === splicerAndCtrl)),
    showLayerCapture: capture && screen.deviceList.length < 2,
    dragLayerEnabled: isEditable,
  };
}
