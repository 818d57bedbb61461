import type { Size } from '../../../common/geometry/shapes';
import type { DeviceBusinessState, DeviceOnlineState, DeviceType, DeviceWorkMode, LayerMode } from '../enums/device';
import type { RegionFlag } from '../enums/deviceData';
import type { OnOff, ScreenType } from '../enums/screen';
import type { MessageId } from '../messages/lookup';
import type { DeviceRecord } from './device';
import type { OnDevice } from './deviceKey';
import type { DeviceScreenInfo, MosaicOutput, ScreenMosaic, SwitchedSize } from './screen';

/** The `baseInfo` of devices, as `getDeviceListStoreByKey` gives them. */
export type DeviceBaseInfos = readonly { sn: string; data: DeviceRecord | undefined }[];

/** A device whose state blocks the work on a screen. */
export interface ScreenStatusEntry {
  deviceName: string;
  deviceSn: string;
  deviceStatus: DeviceBusinessState;
  tips: MessageId | '';
}

/** A device's share of a screen, with what the rules of editing ask about that device. */
export interface ScreenDevice {
  sn: string;
  screenInfo: DeviceScreenInfo;
  /** This and the next are absent for a device that is not known. */
  workMode?: DeviceWorkMode;
  deviceStatus?: DeviceBusinessState;
}

export interface PhysicalSize extends SwitchedSize {
  /** Physical units per pixel. */
  scale: Size;
}

/**
 * A whole screen: the share of its main device, with the outputs of all. A super screen has the settings of its first
 * member, also its type, so only `isSuperScreen` tells the two apart. Derived: change the shares, never this.
 */
export interface ScreenRecord extends Omit<DeviceScreenInfo, 'mosaic' | 'physicalSize'> {
  /** Of the main device. `screenId` holds on this device only. */
  sn: string;
  /** For a super screen the shares of all members, so a device may come more than once. */
  deviceList: ScreenDevice[];
  screenStatus: ScreenStatusEntry[];
  mosaic: Omit<ScreenMosaic, 'outputs'> & { outputs: OnDevice<MosaicOutput>[] };
  physicalSize?: PhysicalSize;
  /** The members of a super screen. */
  normalScreenList?: ScreenRecord[];
}

export interface ActivatedScreen {
  guid: string;
  sceneType: RegionFlag;
}

export interface ScreenBlockage {
  guid: string;
  enable: OnOff;
  message: string[];
  isTransparent: boolean;
}

export interface ListMark {
  key: string;
  icon: string;
  type: 'icon';
}

export interface ScreenDeviceItem {
  ip: string;
  sn: string;
  name: string;
  deviceModelName: string;
  /** -1 when it is not known. */
  workMode: DeviceWorkMode | -1;
  online?: DeviceOnlineState;
  layerMode?: LayerMode;
  deviceType?: DeviceType;
  deviceStatus?: DeviceBusinessState;
  /** On this screen. */
  outputListLength: number;
  /** Of an upgrade or an inspection, in per cent. */
  progress: number;
  appender: ListMark[];
}

export interface SuperScreenMember extends Omit<ScreenRecord, 'deviceList'> {
  deviceList: (Pick<ScreenDeviceItem, 'ip' | 'sn' | 'name' | 'workMode'> & { deviceTypeName: string })[];
}

/** A row of the screen list panel. */
export interface ScreenListItem {
  /** The guid. */
  id: string;
  name: string;
  type: ScreenType;
  /** 1 while a change of its outputs has not been answered. */
  state: 0 | 1;
  createTime: number;
  keyPosition: number[];
  isSuperScreen: boolean;
  allowEdit: boolean;
  allowDelete: boolean;
  deviceList: ScreenDeviceItem[];
  normalScreenList: SuperScreenMember[];
  appender: ListMark[];
  /** An output is pulled out, or a canvas is offline. */
  haveAbnormalInterface: boolean;
  threeDEnable: OnOff;
  audioEnable: OnOff;
  view: true;
}

/** The free key of the desk that was pressed to create a screen, and the habit in which it is to stay there. */
export interface CreationKey {
  keyPosition: number;
  habitId?: number;
  configId?: number;
}

/** A screen without outputs that is being set up, and that no device knows yet. */
export interface EmptyScreenEntry {
  projectId: string;
  guid: string;
  screenInfo: DeviceScreenInfo & { superScreenGUID?: string };
  /** The device that keeps it. */
  minIpSn: string;
  /** The key of the desk on which it was created. */
  creationKey?: CreationKey;
}
