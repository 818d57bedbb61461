import { isOnAll } from '../../device/screenRules/commonState';
import type { ActiveRegion } from '../../foundation/enums/businessSnapshot';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import type { PanelScreenRecord } from '../../foundation/types/businessSnapshot';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import { toOnOff } from '../../foundation/utils/toOnOff';
import type { DeskShare } from '../../worker/modelTypes';
import { toDeskShare } from '../../worker/screenReports';

/** The guid of a screen that was created from a key, until its device has told the true one. */
export const PLACEHOLDER_SCREEN_UID = 'console-empty-screen';

/** What the keys need to know of a screen. */
export interface ScreenFacts {
  /** The guid of the screen. */
  uid: string;
  /** The id of the screen where a device has none of its own for it. A super screen has -1. */
  screenId: number;
  snList: string[];
  /** What each device has of the screen, as far as that is known. */
  deviceList: readonly DeskShare[];
  type: ScreenType;
  name: string;
  enable: OnOff;
  isSuperScreen: boolean;
  /** The guids of the screens in a group. The list is empty for any other screen. */
  memberUids: readonly string[];
  /** The key on which it was created. */
  index: number[];
  /** Whether the screen has no outputs. */
  isEmpty: boolean;
  createTime?: number;
  originId?: string;
}

/** A screen with the operator's choices. */
export interface ManagedScreen extends ScreenFacts {
  selected: OnOff;
  activeRegion: ActiveRegion;
}

/** A screen as its device tells it. One that the page has just made up lacks most fields. */
export type ReportedScreen = Pick<DeviceScreenInfo, 'guid' | 'screenId' | 'general'> &
  Partial<Pick<DeviceScreenInfo, 'enable' | 'createTime'>> & {
    screenIdObj: { type: ScreenType };
    snList?: readonly string[];
    deviceList?: readonly DeskShare[];
    mosaic?: { outputs?: readonly { sn?: string; interfaceId?: number }[] | null };
    keyPosition?: number | readonly number[] | null;
  };

export interface ReportedSuperScreen {
  guid: string;
  name: string;
  normalScreenList?: readonly { guid: string }[] | null;
  keyPosition?: number | readonly number[] | null;
  screenInfo?: { enable: OnOff };
}

interface ScreenContext {
  takesKeyPosition?: boolean;
  originId?: string;
}

export const hasOutputs = ({ mosaic }: Pick<ReportedScreen, 'mosaic'>) => Boolean(mosaic?.outputs?.length);

export function toManagedScreen(screen: ReportedScreen, context: ScreenContext = {}): ScreenFacts {
  const snList = [...(screen.snList ?? [])];
  return {
    uid: screen.guid,
    screenId: screen.screenId,
    snList,
    deviceList: (screen.deviceList ?? []).map(toDeskShare),
    type: screen.screenIdObj.type,
    name: screen.general.name,
    enable: toOnOff(screen.enable),
    isSuperScreen: false,
    memberUids: [],
    index: context.takesKeyPosition && screen.keyPosition ? [screen.keyPosition].flat().slice(0, 1) : [],
    isEmpty: !hasOutputs(screen),
    createTime: screen.createTime,
    originId: context.originId,
  };
}

export function toManagedSuperScreen({ guid, name, normalScreenList, screenInfo }: ReportedSuperScreen): ScreenFacts {
  const share = { guid, screenId: -1, general: { name }, screenIdObj: { type: ScreenType.superScreen } };
  return {
    ...toManagedScreen({ ...share, enable: screenInfo?.enable ?? OnOff.on }),
    isSuperScreen: true,
    memberUids: (normalScreenList ?? []).map((member) => member.guid),
  };
}

export const getScreenIdOn = ({ deviceList, screenId }: ScreenFacts, sn: string) =>
  deviceList.find((share) => share.sn === sn)?.screenInfo.screenId ?? screenId;

export const isPanelScreen = ({ isSuperScreen, enable, type }: ScreenFacts) =>
  isSuperScreen || (Boolean(enable) && type !== ScreenType.MVR);

export function toPanelScreenRecord(screen: ManagedScreen, projectId: string): PanelScreenRecord {
  const { uid, name, index, selected, type, activeRegion, snList } = screen;
  const lockedPgm = toOnOff(!isOnAll(screen, ({ pgmEdit }) => pgmEdit));
  return { uid, name, index, selected, type, activeRegion, lockedPgm, originId: projectId, deviceSn: snList };
}
