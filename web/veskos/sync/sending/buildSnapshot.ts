import { readScreenSortWay } from '../../device/capabilities/screenFeatures';
import { ActiveRegion } from '../../foundation/enums/businessSnapshot';
import { DeviceWorkMode } from '../../foundation/enums/device';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { ScreenSortWay } from '../../foundation/enums/screen';
import { LayerSourceTabLabel } from '../../foundation/enums/source';
import type { DataChangePayload } from '../../foundation/types/businessSnapshot';
import type { ActivatedScreen } from '../../foundation/types/screenRecord';
import { toOnOff } from '../../foundation/utils/toOnOff';
import { getWorkMode } from '../../worker/commands/keyTargets';
import type { DeskScreen } from '../../worker/modelTypes';
import type { DataChangeManager } from '../DataChangeManager';
import { getTakeCutEffect, toAdditionInfos } from '../payload/additionInfos';
import { EMPTY_BUSINESS_SNAPSHOT } from '../payload/emptySnapshot';
import { computeFuncKeyStates } from '../payload/funcKeyStates';
import { isPanelScreen, type ManagedScreen, toPanelScreenRecord } from '../payload/managedScreens';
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
  const workMode = getWorkMode(model.getEditorModel());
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

/** Lists the screens of the open project. The keys have none before the page has given the panel. */
export const readScreens = ({ model }: DataChangeManager) =>
  model.panelModel ? model.getEditorModel().screenListModel : [];

/** Lists the presets of the open project, in the same way. */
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
  const { activatedScreen, orderData } = model.getPanelModel();
  const { viewScreenList, screenEditSelectEdit } = model.getEditorModel();
  const selected = new Set(
    workMode === DeviceWorkMode.splicer ? viewScreenList : screenEditSelectEdit.selectScreenslist,
  );
  const isSelected = ({ guid, memberGuids }: DeskScreen) =>
    memberGuids.length > 0 ? memberGuids.every((member) => selected.has(member)) : selected.has(guid);
  return sortPanelScreens(readScreens(manager), getScreenSortWay(manager), orderData).map((screen) => ({
    ...screen,
    selected: toOnOff(isSelected(screen)),
    activeRegion: screen.guid === activatedScreen?.guid ? toActiveRegion(activatedScreen) : ActiveRegion.INACTIVATED,
  }));
}

const toActiveRegion = ({ sceneType }: ActivatedScreen) =>
  sceneType === RegionFlag.PVW ? ActiveRegion.PVW : ActiveRegion.PGM;

function getScreenSortWay({ model }: DataChangeManager): ScreenSortWay {
  const [device] = model.deviceList;
  return readScreenSortWay(model.getDescription(device?.sn ?? ''), device?.modelId) ?? ScreenSortWay.default;
}

/**
 * The guids of all screens in the order of their devices. The operator's own order is for the page and its own desk.
 */
export const listScreenUids = (manager: DataChangeManager): string[] =>
  sortPanelScreens(readScreens(manager), getScreenSortWay(manager)).map(({ guid }) => guid);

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
