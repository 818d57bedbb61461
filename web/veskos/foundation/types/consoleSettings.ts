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
  /** The light's number among those of its type. */
  index: number;
  onOff: OnOff;
  position: number;
  brightness: number;
  color: { R: number; G: number; B: number };
}

export interface EthernetPortSettings {
  /** The port, which the service needs to know when only one is sent. */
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
  /** The time in milliseconds. */
  timestamp: number;
  timeZone: string;
  ntp: { enable: OnOff; server: string };
}

/** The state of the console's timecode. Its times are written HH:mm:ss:FF. */
export interface TimecodeRecord {
  selectedSource: TimecodeSourceKind;
  time: string;
  /** The time that was captured. It is empty before the first capture. */
  captureTime: string;
  state: TimecodePlayState;
  startTime: string;
  endTime: string;
  /** The user bits of the timecode: empty, or eight hexadecimal digits. */
  userBit: string;
  fps: TimecodeRate;
  sourceStatus: TimecodeSourceStatus;
  isFrameDisplay: OnOff;
  isKeepOutput: OnOff;
}

export interface StaticPicture {
  id: number;
  /** The picture's path below the service's base address. */
  path: string;
  /** The picture's place in the slide show, from 1. */
  order: number;
}

export interface SlideshowSetting {
  switchEffect: SlideEffect;
  /** How long a picture is shown, in seconds. */
  switchSpeed: number;
}

/** The slide show of the smart screen. */
export interface PicturePolling {
  /** The id of the first picture, or 0 while there is no picture. */
  startId: number;
  /** The settings of the slide show. They are empty until the operator has set them. */
  pollingSetting: Partial<SlideshowSetting>;
  pictureList: StaticPicture[];
}

/** A document that the smart screen can show. */
export interface SmartFile {
  id: number;
  name: string;
  /** The path from which the document was imported. */
  path: string;
  /** The document's path below the service's base address. */
  relativePath: string;
  openStatus: OnOff;
}

export interface FolderEntry {
  /** The document's full path, with backslashes. */
  filePath: string;
  isDir: boolean;
  size: number;
  /** The time of the last change in milliseconds. */
  updateTime: number;
}
