import { keepIfEqual } from '../../../common/isEqual';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { dropWhere, keepSame } from '../../device/reports/listChanges';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { ScreenType } from '../../foundation/enums/screen';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { watchFields, writeChangedFields } from '../../foundation/stores/storeFields';
import type { ActivatedScreen, ScreenRecord } from '../../foundation/types/screenRecord';
import { stopAll } from '../../foundation/utils/stopAll';
import { useEditorStore } from '../../layers/layerEditorStore';
import { activeScreenGuidAtom } from '../../layers/multiviewer/editedMultiviewer';
import {
  buildEditorScreenList,
  firstSelectedScreenWithDevices,
  getDefaultSceneType,
} from '../../layers/screenActivation';
import { useScreenStore } from '../stores/screenStore';
import { getScreenBlockStates } from './screenBlockage';

/** Gives the layer editor its screens, and keeps what it has chosen on those. Gives the function that ends it. */
export function followEditorScreens(): () => void {
  refreshEditorScreens();
  return stopAll(
    watchFields(useScreenStore, ['allScreen'], refreshEditorScreens),
    watchFields(useDeviceListStore, ['deviceList'], refreshEditorScreens),
    watchFields(useEditorStore, ['activatedScreen', 'viewScreenList'], refreshEditorScreens),
  );
}

/** One write, so that nobody finds a chosen screen that is no longer listed. */
function refreshEditorScreens(): void {
  const old = useEditorStore.getState();
  const screens = keepSame(old.screenListModel, buildEditorScreenList(useScreenStore.getState().allScreen));
  const keepListed = (guids: readonly string[]) => dropWhere(guids, (guid) => !findScreenByGuid(guid, screens));
  const selectScreenslist = keepListed(old.screenEditSelectEdit.selectScreenslist);
  const viewScreenList = keepListed(old.viewScreenList);
  const activatedScreen =
    old.activatedScreen &&
    (refreshActivatedScreenScene(old.activatedScreen, old.screenListModel, screens) ??
      firstSelectedScreenWithDevices(viewScreenList, screens));
  const activatedScreenData = findScreenByGuid(activatedScreen?.guid, screens);
  const devices = activatedScreenData?.snList.flatMap((sn) => readDeviceBaseInfo(sn) ?? []) ?? [];

  writeChangedFields(useEditorStore, {
    screenListModel: screens,
    screenEditSelectEdit: keepIfEqual(old.screenEditSelectEdit, { selectScreenslist }),
    viewScreenList,
    activatedScreen,
    activatedScreenData,
    activeScreenDeviceInfo: keepSame(old.activeScreenDeviceInfo, devices),
    screensBlockage: keepIfEqual(
      old.screensBlockage,
      getScreenBlockStates(withEditedMultiviewer(viewScreenList), screens),
    ),
  });
}

/** The canvas shows it without its being chosen. */
function withEditedMultiviewer(guids: readonly string[]): readonly string[] {
  const edited = activeScreenGuidAtom.get();
  return edited ? [...guids, edited] : guids;
}

/**
 * Nothing when the screen is gone. The scene follows a change of the work mode both ways: a device that has just got
 * a preview must not go on being edited on air.
 */
function refreshActivatedScreenScene(
  activated: ActivatedScreen,
  before: readonly ScreenRecord[],
  now: readonly ScreenRecord[],
): ActivatedScreen | undefined {
  const [was, is] = [before, now].map((screens) => findScreenByGuid(activated.guid, screens)?.deviceList[0]);
  if (!is) return undefined;
  if (is.screenInfo.type === ScreenType.MVR) return activated;
  const sceneType = getDefaultSceneType(is);
  return sceneType === getDefaultSceneType(was) ? activated : keepIfEqual(activated, { ...activated, sceneType });
}
