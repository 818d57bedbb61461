import type { Rectangle } from '../../../common/geometry/shapes';
import type { AudioMuteState, AudioSourceKind } from '../enums/audio';
import type { ScreenControlMode } from '../enums/device';
import type { EditTargetKind, RegionFlag } from '../enums/deviceData';
import type { LayerTemplateType } from '../enums/layer';
import type { NetportBackupVerify } from '../enums/ports';
import type {
  CurtainLayout,
  EdgeFusionMode,
  EdgeSide,
  OnOff,
  ScreenCombinationType,
  ScreenType,
} from '../enums/screen';
import type { ScreenBrightness, ScreenColor, ScreenOutputSettings } from './screenOutput';
import type { CanvasInfo } from './topology';

/** The band along one side of an output, or of one of its areas, in which the picture fades out. */
export interface Feather {
  type: EdgeSide;
  enable: OnOff;
  /** As the device counts it: a whole number, which its description scales for people. */
  gamma: number;
  width: number;
  /** The area that it belongs to. A feather of the output itself has none. */
  areaIndex?: number;
}

/** A part of an output that is blended by itself. It is measured from the corner of what the output shows. */
export interface FusionArea extends Rectangle {
  index: number;
  enable: OnOff;
  feather: Feather[];
}

export interface MosaicOutput {
  interfaceId: number;
  /** Off while the output's card is pulled out. */
  interfaceOnline: OnOff;
  name: string;
  /** Where the whole frame of the output lies on the screen. */
  pos: Rectangle;
  /** The part of the frame that carries content, relative to `pos`. */
  crop: Rectangle;
  feather: Feather[];
  /** Absent when the output cannot rotate. The angle is in degrees. */
  rotate?: { enable: OnOff; angle: number };
  area: FusionArea[];
}

export interface ScreenMosaic {
  /** Of the first output, or 0. */
  interfaceId: number;
  type: number;
  /** The bounding box of the visible parts of the outputs. */
  window: Rectangle;
  /** The grid of the quick layout. */
  splice: { row: number; column: number };
  isShowRect: OnOff;
  outputs: MosaicOutput[];
}

export interface ScreenAudio {
  volume: number;
  isMute: AudioMuteState;
  source: { id: number; type: AudioSourceKind; sceneType: RegionFlag }[];
}

export interface SwitchedSize {
  enable: OnOff;
  width: number;
  height: number;
}

/** One device's share of a screen. */
export interface DeviceScreenInfo extends ScreenOutputSettings {
  /** Unique per device only. The devices of one screen may each have another id for it. */
  screenId: number;
  screenIdObj: { id: number; type: ScreenType };
  /** The same on every device of the screen. */
  guid: string;
  name: string;
  general: { name: string; area?: Rectangle };
  type: ScreenType;
  snList: string[];
  isSuperScreen: boolean;
  combinationType: ScreenCombinationType;
  /** The desk keys that are bound to it. */
  keyPosition: number[];
  /** In milliseconds since the epoch. */
  createTime: number;
  enable: OnOff;

  mosaic: ScreenMosaic;
  /** The layout of layers that was applied last. */
  template: { id: number; type: LayerTemplateType; moduleType: EditTargetKind };
  /** The bezels between panels. */
  edge: SwitchedSize;
  edgeFusion: { enable: OnOff; mode: EdgeFusionMode };
  /** A coloured mark of the overlap on the wall. */
  edgeFusionFlag: { enable: OnOff; color: ScreenColor };
  physicalSize: SwitchedSize;

  freeze: OnOff;
  ftb: { enable: OnOff };
  pgmEdit: OnOff;
  select: OnOff;
  preview: OnOff;
  tbar: { percent: number };
  audio: ScreenAudio;
  audioEnable: OnOff;

  // These matter on LED screens only.
  screenWorkMode: ScreenControlMode;
  layout: CurtainLayout;
  lowDelayEnable: OnOff;
  /** How many frames later than its source the device sends the picture. */
  lowDelayInfo?: { processorLatency: number };
  adjustment: { brightness: ScreenBrightness };
  /** Whether net ports stand by for others, and which of the two are tried out now. */
  netportBackup: { enableType: OnOff; verify: NetportBackupVerify };
  canvasInfoList?: CanvasInfo[];
  /** The colour gamut that the cabinets have without a correction. It is known from its first report on. */
  originGamut?: unknown;
  /** The topology is protected against changes. */
  lock?: OnOff;
  ledScreenBaseInfo?: { mode: ScreenControlMode };
}

/** A screen with the shares of all its devices. The first one stands for the settings that they have in common. */
export interface NormalScreenGroup {
  guid: string;
  name: string;
  deviceList: { sn: string; screenInfo: DeviceScreenInfo }[];
  /** Empty when it is in no super screen. */
  superScreenGuid: string;
}

/** Normal screens that are operated together. */
export interface SuperScreenGroup {
  guid: string;
  name: string;
  normalScreenList: { guid: string }[];
  /** The key of the desk on which it was created. */
  keyPosition?: number[];
}
