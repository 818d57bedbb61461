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
  /** The gamma as the device counts it: a whole number, which the description scales for display. */
  gamma: number;
  width: number;
  /** The area to which the feather belongs. A feather of the output itself has none. */
  areaIndex?: number;
}

/** A part of an output that is blended separately. It is measured from the corner of the output's visible part. */
export interface FusionArea extends Rectangle {
  index: number;
  enable: OnOff;
  feather: Feather[];
}

/** An area as devices keep it. Without feathers of its own it has those of the output that name it. */
export type StoredArea = Omit<FusionArea, 'feather'> & { feather?: Feather[] };

export interface MosaicOutput {
  interfaceId: number;
  /** Whether the output's card is plugged in. */
  interfaceOnline: OnOff;
  name: string;
  /** The position of the output's whole frame on the screen. */
  pos: Rectangle;
  /** The part of the frame that carries content, relative to `pos`. */
  crop: Rectangle;
  feather: Feather[];
  /** The rotation, with its angle in degrees. Missing when the output cannot rotate. */
  rotate?: { enable: OnOff; angle: number };
  area: StoredArea[];
}

export interface ScreenMosaic {
  /** The id of the first output, or 0. */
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

/** The part of a screen that one device shows. */
export interface DeviceScreenInfo extends ScreenOutputSettings {
  /** The id of the screen on this device. The other devices of the screen may have different ids for it. */
  screenId: number;
  screenIdObj: { id: number; type: ScreenType };
  /** The id of the screen that is the same on all its devices. */
  guid: string;
  name: string;
  general: { name: string; area?: Rectangle };
  type: ScreenType;
  snList: string[];
  isSuperScreen: boolean;
  combinationType: ScreenCombinationType;
  /** The desk keys to which the screen is bound. */
  keyPosition: number[];
  /** The time of the creation, in milliseconds since the epoch. */
  createTime: number;
  enable: OnOff;

  mosaic: ScreenMosaic;
  /** The layer template that was applied last. */
  template: { id: number; type: LayerTemplateType; moduleType: EditTargetKind };
  /** The bezels between panels. */
  edge: SwitchedSize;
  edgeFusion: { enable: OnOff; mode: EdgeFusionMode };
  /** A coloured mark of the overlap between outputs. */
  edgeFusionFlag: { enable: OnOff; color: ScreenColor };
  physicalSize: SwitchedSize;

  freeze: OnOff;
  /** Whether the screen is faded to black. Some devices also tell how long that takes, in milliseconds. */
  ftb: { enable: OnOff; time?: number };
  pgmEdit: OnOff;
  select: OnOff;
  preview: OnOff;
  tbar: { percent: number };
  audio: ScreenAudio;
  audioEnable: OnOff;

  // The control mode of an LED screen. This field and the next ones matter on LED screens only.
  screenWorkMode: ScreenControlMode;
  layerLayout: CurtainLayout;
  lowDelayEnable: OnOff;
  /** The delay between the source and the picture that the device sends, in frames. */
  lowDelayInfo?: { processorLatency: number };
  adjustment: { brightness: ScreenBrightness };
  /** Whether network ports back up others, and which side is being tested now. */
  netportBackup: { enableType: OnOff; verify: NetportBackupVerify };
  canvasInfoList?: CanvasInfo[];
  /** The colour gamut of the cabinets without a correction. Missing until the first report. */
  originGamut?: unknown;
  /** Whether the topology is protected against changes. */
  lock?: OnOff;
  ledScreenBaseInfo?: { mode: ScreenControlMode };
}

/** A screen with the parts of all its devices. The first part stands for the settings that they have in common. */
export interface NormalScreenGroup {
  guid: string;
  name: string;
  deviceList: { sn: string; screenInfo: DeviceScreenInfo }[];
  /** The guid of the super screen to which the screen belongs, or an empty text. */
  superScreenGuid: string;
}

/** A super screen: several normal screens that are operated together. */
export interface SuperScreenGroup {
  guid: string;
  name: string;
  normalScreenList: { guid: string }[];
  /** The key of the desk on which the super screen was created. */
  keyPosition?: number[];
}
