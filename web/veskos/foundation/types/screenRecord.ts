import type { Size } from '../../../common/geometry/shapes';
import type { DeviceBusinessState, DeviceOnlineState, DeviceType, DeviceWorkMode, LayerMode } from '../enums/device';
import type { RegionFlag } from '../enums/deviceData';
import type { OnOff, ScreenType } from '../enums/screen';
import type { MessageId } from '../messages/lookup';
import type { DeviceRecord } from './device';
import type { OnDevice } from './deviceKey';
import type { DeviceScreenInfo, MosaicOutput, ScreenMosaic, SwitchedSize } from './screen';
import type { CanvasInfo } from './topology';

/** The `baseInfo` sections of devices. One that is not known yet has no data. */
export type DeviceBaseInfos = readonly { sn: string; data: DeviceRecord | undefined }[];

/** A device whose state prevents work on a screen. */
export interface ScreenStatusEntry {
  deviceName: string;
  deviceSn: string;
  deviceStatus: DeviceBusinessState;
  tips: MessageId | '';
}

/** A device's part of a screen, with the facts about the device that the editing rules need. */
export interface ScreenDevice {
  sn: string;
  screenInfo: DeviceScreenInfo;
  /** The work mode. This field and the next are missing for an unknown device. */
  workMode?: DeviceWorkMode;
  deviceStatus?: DeviceBusinessState;
  /** Whether the device is away, and what is known of its part may be old. */
  isOffline?: boolean;
}

export interface PhysicalSize extends SwitchedSize {
  /** The physical size of a pixel. */
  scale: Size;
}

/**
 * A whole screen. It has no settings: each device has its own for its part, and none speaks for the others. What they
 * have in common is read through `device/screenRules/commonState.ts`. A super screen has the type of its first member,
 * so only `isSuperScreen` distinguishes the two. It is derived data: change the parts of the devices instead.
 */
export interface ScreenRecord
  extends Pick<
    DeviceScreenInfo,
    'guid' | 'name' | 'type' | 'snList' | 'isSuperScreen' | 'createTime' | 'keyPosition' | 'enable'
  > {
  /** The device that takes the requests about the whole screen. `screenId` is valid on this device only. */
  sn: string;
  screenId: number;
  /** The parts of the screen by device. A super screen has those of all members, so a device may occur twice. */
  deviceList: ScreenDevice[];
  screenStatus: ScreenStatusEntry[];
  mosaic: Omit<ScreenMosaic, 'outputs'> & { outputs: OnDevice<MosaicOutput>[] };
  /** The canvases of an LED screen. They are numbered per device. */
  canvasInfoList?: OnDevice<CanvasInfo>[];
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
  /** The work mode of the device, or -1 when it is unknown. */
  workMode: DeviceWorkMode | -1;
  online?: DeviceOnlineState;
  layerMode?: LayerMode;
  deviceType?: DeviceType;
  deviceStatus?: DeviceBusinessState;
  /** The number of the device's outputs on this screen. */
  outputListLength: number;
  /** The progress of an upgrade or an inspection, in per cent. */
  progress: number;
  appender: ListMark[];
}

export interface SuperScreenMember extends Omit<ScreenRecord, 'deviceList'> {
  deviceList: (Pick<ScreenDeviceItem, 'ip' | 'sn' | 'name' | 'workMode'> & { deviceTypeName: string })[];
}

/** A row of the screen list panel. */
export interface ScreenListItem {
  /** The guid of the screen. */
  id: string;
  name: string;
  type: ScreenType;
  /** Whether a change of the outputs is still waiting for its answer: 1 if so. */
  state: 0 | 1;
  createTime: number;
  keyPosition: number[];
  isSuperScreen: boolean;
  allowEdit: boolean;
  allowDelete: boolean;
  deviceList: ScreenDeviceItem[];
  normalScreenList: SuperScreenMember[];
  appender: ListMark[];
  /** Whether an output is unplugged or a canvas is offline. */
  haveAbnormalInterface: boolean;
  threeDEnable: OnOff;
  audioEnable: OnOff;
  view: true;
}

/** The free key of the desk that was pressed to create a screen, and the habit in which the screen is placed on it. */
export interface CreationKey {
  keyPosition: number;
  habitId?: number;
  configId?: number;
}

/** A screen without outputs that is being set up. No device knows it yet. */
export interface EmptyScreenEntry {
  projectId: string;
  guid: string;
  screenInfo: DeviceScreenInfo & { superScreenGUID?: string };
  /** The serial number of the device on which the screen is being set up. */
  minIpSn: string;
  /** The key of the desk on which the screen was created. */
  creationKey?: CreationKey;
}
