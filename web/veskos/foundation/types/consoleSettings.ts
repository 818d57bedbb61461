import type {
  EthernetPort,
  LightType,
  NetworkPortMode,
  SlideEffect,
  TimecodePlayState,
  TimecodeRate,
  TimecodeSourceKind,
  TimecodeSourceStatus,
} from '../enums/consoleSettings';
import type { DhcpMode } from '../enums/ports';
import type { OnOff } from '../enums/screen';

export interface LightRecord {
  lightType: LightType;
  mode: number;
  /** Its number among the lights of its type. */
  index: number;
  onOff: OnOff;
  position: number;
  brightness: number;
  color: { R: number; G: number; B: number };
}

export interface EthernetPortSettings {
  /** Tells the service which port is meant when only one is sent. */
  index: EthernetPort;
  ip: string;
  netmask: string;
  gateway: string;
  dhcp: DhcpMode;
}

export interface EthernetSettings {
  mode: NetworkPortMode;
  infos: EthernetPortSettings[];
}

export interface ConsoleDateTime {
  /** In milliseconds. */
  timestamp: number;
  timeZone: string;
  ntp: { enable: OnOff; server: string };
}

/** Its times are written HH:mm:ss:FF. */
export interface TimecodeRecord {
  selectedSource: TimecodeSourceKind;
  time: string;
  /** Empty before the first capture. */
  captureTime: string;
  state: TimecodePlayState;
  startTime: string;
  endTime: string;
  /** Empty, or eight hexadecimal digits. */
  userBit: string;
  fps: TimecodeRate;
  sourceStatus: TimecodeSourceStatus;
  isFrameDisplay: OnOff;
  isKeepOutput: OnOff;
}

export interface StaticPicture {
  id: number;
  /** Below the service's base address. */
  path: string;
  /** Its place in the slide show, from 1. */
  order: number;
}

export interface SlideshowSetting {
  switchEffect: SlideEffect;
  /** How long a picture stays, in seconds. */
  switchSpeed: number;
}

/** The slide show of the smart screen. */
export interface PicturePolling {
  /** 0 while there is no picture. */
  startId: number;
  /** Empty until the operator has set it. */
  pollingSetting: Partial<SlideshowSetting>;
  pictureList: StaticPicture[];
}

/** A document that the smart screen can show. */
export interface SmartFile {
  id: number;
  name: string;
  /** Where it was taken from. */
  path: string;
  /** Below the service's base address. */
  relativePath: string;
  openStatus: OnOff;
}

export interface FolderEntry {
  /** The whole path, with backslashes. */
  filePath: string;
  isDir: boolean;
  size: number;
  /** In milliseconds. */
  updateTime: number;
}
