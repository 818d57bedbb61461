// The screens that the switching block acts on. A group stands for its members.
import { isSwitchModeScreen } from '../../device/capabilities/deviceState';
import { listAlive, listPresent } from '../../device/screenRules/commonState';
import { findScreenByGuid, getScreensWithOutputs } from '../../device/screenRules/screenLookup';
import { findDeviceObstacle } from '../../device/settings/deviceRules';
import { DeviceWorkMode } from '../../foundation/enums/device';
import { ScreenType } from '../../foundation/enums/screen';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useEditorStore } from '../../layers/layerEditorStore';
import { readChoice } from '../../screens/model/screenSelection';

const MODES_WITH_TAKE = [DeviceWorkMode.switch, DeviceWorkMode.splicerAndCtrl];

/** Finds screens by their guids, groups by their members. Screens that are gone or have no outputs are left out. */
export function findScreens(guids: readonly string[]): ScreenRecord[] {
  const { screenListModel } = useEditorStore.getState();
  const screens = guids
    .flatMap((guid) => findScreenByGuid(guid, screenListModel) ?? [])
    .flatMap((screen) => (screen.isSuperScreen ? (screen.normalScreenList ?? []) : screen));
  return screens.filter(
    (screen, at) => screen.type !== ScreenType.null && screens.findIndex(({ guid }) => guid === screen.guid) === at,
  );
}

export const getSelectedScreens = (choice = readChoice()) => findScreens(choice);

/** Whether a take brings the layers of this device from the preview of such a screen to its programme. */
export function isTakeFadeLayer(sn: string, type: ScreenType | undefined): boolean {
  const workMode = readDeviceBaseInfo(sn)?.mode?.workMode;
  return type !== ScreenType.MVR && MODES_WITH_TAKE.some((mode) => mode === workMode);
}

/** Whether a screen can be prepared unseen, on all its devices that are there. Of another one the mode may not be known. */
export const hasPreview = (screen: ScreenRecord) =>
  listPresent(screen).every(({ sn }) => isTakeFadeLayer(sn, screen.type));

/** The screens for cut, take, T-bar and match. */
export const getSwitchTargets = (choice = readChoice()) =>
  listAlive(getScreensWithOutputs(getSelectedScreens(choice)).filter(hasPreview));

/** The screens for freeze and fade to black. Without a choice, it is those in view that belong to no switcher. */
export function getHoldTargets(choice = readChoice()): ScreenRecord[] {
  const selected = getSelectedScreens(choice);
  if (selected.length > 0) return selected;
  return findScreens(useEditorStore.getState().viewScreenList).filter((screen) => !isSwitchModeScreen({ screen }));
}

/** Whether a device can follow a switch, a preset or a save: it is there, and does not just restart or get another project. */
export const canFollow = (sn: string) => !findDeviceObstacle('switch', sn);

export const guidsOf = (screens: readonly ScreenRecord[]) => screens.map(({ guid }) => guid);

export const devicesOf = (screens: readonly ScreenRecord[]) => [
  ...new Set(screens.flatMap(({ deviceList }) => deviceList.map(({ sn }) => sn))),
];
