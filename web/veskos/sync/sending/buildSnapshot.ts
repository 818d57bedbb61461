import { readScreenSortWay } from '../../device/capabilities/screenFeatures';
import { ActiveRegion } from '../../foundation/enums/businessSnapshot';
import { DeviceWorkMode } from '../../foundation/enums/device';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { ScreenSortWay } from '../../foundation/enums/screen';
import { LayerSourceTabLabel } from '../../foundation/enums/source';
import type { DataChangePayload } from '../../foundation/types/businessSnapshot';
import type { ActivatedScreen } from '../../foundation/types/screenRecord';
import { toOnOff } from '../../foundation/utils/toOnOff';
import { getViewDevice } from '../../worker/commands/keyTargets';
import type { DataChangeManager } from '../DataChangeManager';
import { getTakeCutEffect, toAdditionInfos } from '../payload/additionInfos';
import { EMPTY_BUSINESS_SNAPSHOT } from '../payload/emptySnapshot';
import { computeFuncKeyStates } from '../payload/funcKeyStates';
import { isPanelScreen, type ManagedScreen, type ScreenFacts, toPanelScreenRecord } from '../payload/managedScreens';
import { toPanelPresetRecords } from '../payload/presetRecords';
import { toProgrammeSources } from '../payload/programmeSources';
import { sortPanelScreens } from '../payload/sortPanelScreens';

/** Gives all that the keys show at this moment, without the positions of the keys. It changes nothing. */
export function buildSnapshot(manager: DataChangeManager): DataChangePayload {
  const { state, model, projectId } = manager;
  if (state.isCleared && !model.panelModel) return EMPTY_BUSINESS_SNAPSHOT;
  const { saveEnable } = state;
  const { switchEffect, swapEnable, loadToPgm } = readSwitchSettings(manager);
  const isProjectOpen = model.getEngineCommonData() !== undefined;
  const workMode = getViewDevice(model.getEditorModel())?.workMode;
  const allScreens = listScreens(manager, workMode);
  const screens = allScreens.filter(isPanelScreen);
  // A super screen has no layers of its own, and no source can be put on it.
  const active = screens.find(({ activeRegion, isSuperScreen }) => activeRegion && !isSuperScreen);
  const takeCutEffect = getTakeCutEffect(switchEffect, swapEnable);

  return {
    ...EMPTY_BUSINESS_SNAPSHOT,
    screens: screens.map((screen) => toPanelScreenRecord(screen, projectId)),
    layers: active ? [...model.getPanelModel().panelAllLayers] : [],
    inputs: active ? listSources(manager, active, allScreens) : [],
    presets: toPanelPresetRecords(listPresets(manager), state.sceneListSort, projectId),
    funcs: computeFuncKeyStates(state.funcList, {
      screens: isProjectOpen ? screens : [],
      swapEnable,
      saveEnable,
      loadToPgm,
      workMode,
    }),
    additionInfos: toAdditionInfos({
      project: isProjectOpen ? { id: projectId, takeCutEffect, loadToPgm } : undefined,
      signalType: model.getSignalType(),
      device: model.getCurrentPanelDevice(),
    }),
  };
}

/** Lists the presets on the keys. There are none before the page has given the project's show. */
export const listPresets = ({ model }: DataChangeManager) => (model.panelModel ? model.getPreset() : []);

/** Gives the settings of the next take or load, with what keys have asked of the page. */
export function readSwitchSettings({ model }: DataChangeManager) {
  const { switchEffect, enableSwap: swapEnable, loadToState } = model.getSwitchSettings();
  return { switchEffect, swapEnable, loadToPgm: toOnOff(loadToState === RegionFlag.PGM) };
}

/**
 * Lists the screens in the order of their keys, with the operator's choices and what the devices have reported of them
 * last. A splicer has no selection of screens: those on view count as selected. Nobody selects a group itself: it is
 * selected when all its members are.
 */
function listScreens(manager: DataChangeManager, workMode: DeviceWorkMode | undefined): ManagedScreen[] {
  const { model } = manager;
  const { allScreenList, activatedScreen, orderData } = model.getPanelModel();
  const { viewScreenList, screenEditSelectEdit, screenListModel } = model.getEditorModel();
  const selected = new Set(
    workMode === DeviceWorkMode.splicer ? viewScreenList : screenEditSelectEdit.selectScreenslist,
  );
  const shares = new Map(screenListModel.map(({ guid, deviceList }) => [guid, deviceList]));
  const isSelected = ({ uid, memberUids }: ScreenFacts) =>
    memberUids.length > 0 ? memberUids.every((member) => selected.has(member)) : selected.has(uid);
  return sortPanelScreens(allScreenList, getScreenSortWay(manager), orderData).map((screen) => ({
    ...screen,
    deviceList: shares.get(screen.uid) ?? screen.deviceList,
    selected: toOnOff(isSelected(screen)),
    activeRegion: screen.uid === activatedScreen?.guid ? toActiveRegion(activatedScreen) : ActiveRegion.INACTIVATED,
  }));
}

const toActiveRegion = ({ sceneType }: ActivatedScreen) =>
  sceneType === RegionFlag.PVW ? ActiveRegion.PVW : ActiveRegion.PGM;

function getScreenSortWay({ model }: DataChangeManager): ScreenSortWay {
  const [sn = ''] = model.getPanelModel().projectSnList;
  return readScreenSortWay(model.getDescription(sn), model.getDeviceInfo(sn)?.modelId) ?? ScreenSortWay.default;
}

/**
 * The guids of all screens in the order of their devices. The operator's own order is for the page and its own desk.
 */
export const listScreenUids = (manager: DataChangeManager): string[] =>
  sortPanelScreens(manager.model.getPanelModel().allScreenList, getScreenSortWay(manager)).map(({ uid }) => uid);

function listSources({ model }: DataChangeManager, active: ManagedScreen, screens: readonly ManagedScreen[]) {
  const { isSelected13Select8MvrInterface, sourceList } = model.getPanelModel();
  const sn = model.getCurrentPanelDevice()?.sn;
  if (sn && model.getSignalType() === LayerSourceTabLabel.Screen) {
    return toProgrammeSources(screens, active.type, {
      sn,
      modelId: model.getDeviceInfo(sn)?.modelId,
      description: model.getDescription(sn),
      isMvrInterfaceChosen: isSelected13Select8MvrInterface,
    });
  }
  return [...sourceList];
}
