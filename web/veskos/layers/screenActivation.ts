import { isEqual } from '../../common/isEqual';
import { isProgrammeOpen } from '../device/layerRules/programmeGuard';
import { isOnAny } from '../device/screenRules/commonState';
import { findScreenByGuid } from '../device/screenRules/screenLookup';
import { getPageMode, PageMode } from '../foundation/config/routes';
import { DeviceWorkMode } from '../foundation/enums/device';
import { RegionFlag } from '../foundation/enums/deviceData';
import { EditorAttrKind } from '../foundation/enums/editor';
import { OnOff, ScreenType } from '../foundation/enums/screen';
import { logger } from '../foundation/logging/logger';
import { currentRouteAtom } from '../foundation/stores/currentRoute';
import type { ActivatedScreen, ScreenRecord } from '../foundation/types/screenRecord';
import { useEditorStore } from './layerEditorStore';

const EDITED_TYPES = [ScreenType.null, ScreenType.AUX, ScreenType.normal, ScreenType.LED, ScreenType.MVR];
const MODES_WITHOUT_PREVIEW = [DeviceWorkMode.splicer, DeviceWorkMode.controller, DeviceWorkMode.controller2in1];

export const buildEditorScreenList = (screens: readonly ScreenRecord[]) =>
  screens.filter(({ type, enable }) => enable === OnOff.on && EDITED_TYPES.includes(type));

/**
 * The region of a screen that is activated first: the preview, or the programme on devices without a preview. For an
 * unknown device it is the preview, where no edit can reach the air.
 */
export function getDefaultSceneType(device: { workMode?: DeviceWorkMode } | undefined): RegionFlag {
  if (!device) logger.info('判断激活屏幕时，未获取到设备信息，返回默认LayerSceneTypeE.PVW');
  return MODES_WITHOUT_PREVIEW.some((mode) => mode === device?.workMode) ? RegionFlag.PGM : RegionFlag.PVW;
}

export function isPvwSceneForScreen(screen: Pick<ScreenRecord, 'type' | 'deviceList'>): boolean {
  const [device] = screen.deviceList;
  const mode = device?.workMode;
  if (screen.type === ScreenType.MVR) return false;
  if (screen.type === ScreenType.LED) return mode === DeviceWorkMode.splicerAndCtrl || mode === DeviceWorkMode.switch;
  if (mode === DeviceWorkMode.controller2in1) return !isOnAny(screen, ({ preview }) => preview);
  return getDefaultSceneType(device) === RegionFlag.PVW;
}

export function firstSelectedScreenWithDevices(
  guids: readonly string[],
  screens: readonly ScreenRecord[],
): ActivatedScreen | undefined {
  for (const guid of guids) {
    const device = findScreenByGuid(guid, screens)?.deviceList[0];
    if (device) return { guid, sceneType: getDefaultSceneType(device) };
  }
  return undefined;
}

/**
 * Activates the first of these screens, or the activated screen again if it is among them. Nothing changes while live
 * backgrounds or the multiviewer are edited, nor for who edits the programme of one of these screens.
 */
export function activateScreenFromList(guids: readonly string[]): void {
  const { activatedScreen: old, curEditorAttr, screenListModel, setActivatedScreen } = useEditorStore.getState();
  const isHeld = curEditorAttr === EditorAttrKind.LiveBKGAttr || getPageMode(currentRouteAtom.get()) === PageMode.mvr;
  const edited =
    old?.sceneType === RegionFlag.PGM && guids.includes(old.guid) && findScreenByGuid(old.guid, screenListModel);
  if (isHeld || (edited && isProgrammeOpen(edited))) return;
  const next = firstSelectedScreenWithDevices(old && guids.includes(old.guid) ? [old.guid] : guids, screenListModel);
  if (next && !isEqual(next, old)) setActivatedScreen(next);
}
