/*
 * Decides which screens the desk shows and shapes them into its records. A managed screen joins
 * the model's screen with the operator's selection and region, and both go into the record
 * unchanged.
 */
import { isOnAll } from '../../device/screenRules/commonState';
import type { ActiveRegion } from '../../foundation/enums/businessSnapshot';
import { type OnOff, ScreenType } from '../../foundation/enums/screen';
import type { PanelScreenRecord } from '../../foundation/types/businessSnapshot';
import { toOnOff } from '../../foundation/utils/toOnOff';
import type { DeskScreen } from '../../worker/modelTypes';

/** The guid of a screen that was created from a key, until its device has told the true one. */
export const PLACEHOLDER_SCREEN_UID = 'console-empty-screen';

/** A screen with the operator's choices. */
export interface ManagedScreen extends DeskScreen {
  selected: OnOff;
  activeRegion: ActiveRegion;
}

/**
 * A screen can have another id on each of its devices. Where the device has no share in it, the
 * screen's own id is used.
 */
export const getScreenIdOn = ({ deviceList, screenId }: DeskScreen, sn: string) =>
  deviceList.find((share) => share.sn === sn)?.screenInfo.screenId ?? screenId;

/**
 * A super screen is shown even while it is not enabled.
 */
export const isPanelScreen = ({ isSuperScreen, enable, type }: DeskScreen) =>
  isSuperScreen || (Boolean(enable) && type !== ScreenType.MVR);

export function toPanelScreenRecord(screen: ManagedScreen, projectId: string): PanelScreenRecord {
  const { guid: uid, name, selected, type, activeRegion, snList } = screen;
  // Unless programme edit is on throughout the screen, its programme counts as locked.
  const lockedPgm = toOnOff(!isOnAll(screen, ({ pgmEdit }) => pgmEdit));
  return { uid, name, index: [], selected, type, activeRegion, lockedPgm, originId: projectId, deviceSn: [...snList] };
}
