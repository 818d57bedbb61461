import type { Rectangle } from '../../../common/geometry/shapes';
import type { HdcpMode, ThreeDSourceFormat } from '../enums/colour';
import type { ConnectorBackupRole, ConnectorCapacity } from '../enums/deviceData';
import type { InterfaceCategory, InterfaceType, LinkState, PullStreamState, SignalState } from '../enums/interface';
import type { PlayState } from '../enums/player';
import type { OptSendMode } from '../enums/ports';
import type { OnOff, TestPatternType } from '../enums/screen';
import type { LayerSourceType, SourceLinkMode } from '../enums/source';
import type { HdrMetadataField, TimingSelect } from '../enums/timing';
import type { CutoutSettings, InputImageQuality } from './inputPicture';
import type { InterfaceAudio } from './interfaceAudio';
import type { HdrOverrides, PresetAndActual, SignalColour } from './signalColour';
import type { CropSourceRecord } from './source';
import type { ThumbTiming, Timing } from './timing';

export type { ThumbTiming, Timing };

/** An input, output or other connector of a device. */
export interface InterfaceRecord extends SignalColour, InputSettings, OutputSettings, NetworkSettings {
  /** Unique per device only. */
  interfaceId: number;
  logicInterfaceId?: number;
  sn: string;
  interfaceIdObj: { slotId: number; connectorId: number };
  /** These three repeat the slot, the card's model and the connector's type. */
  slotId: number;
  modelId: number;
  type: InterfaceType;
  general: { name: string };
  /** What a device calls the kind of an output, where that is not the usual name. */
  typeString?: string;
  auxiliaryInfo: {
    /** The label on the device, such as "IN 1-2". */
    alias: string;
    connectorInfo: {
      type: InterfaceType;
      interfaceType: InterfaceCategory;
      capacity: ConnectorCapacity;
      workMode: ConnectorBackupRole;
      /** In copy mode: the interface whose picture this one repeats. */
      copyInfo?: { id: number };
      subCardModelId: number;
    };
    group: { id: number; physicalGroupId: number };
    /** The screen that uses an output. */
    screenInfo?: { name: string };
  };
  state: SignalState;
  linkState: LinkState;
  /** The device lets nobody change the settings. */
  disabledAttribute?: boolean;

  /** Which of the two presets was set last, and in which way. */
  timingSelect: { select: TimingSelect };
  /** Of an input: what its EDID asks the source for. */
  presetTiming: Timing;
  presetThumbTiming: ThumbTiming;
  actualTiming: Timing;
  actualThumbTiming: ThumbTiming;

  hdcp: PresetAndActual<HdcpMode> & { enable: OnOff };
  crops: CropSourceRecord[];
  linkInfo: InterfaceLink;
  audio?: InterfaceAudio;
  imageQuality?: InputImageQuality;
}

export interface InterfaceLink {
  /** A linked interface stands for the input of another device. */
  isLink: SourceLinkMode;
  /** On in the device that gives its input away. */
  shared: OnOff;
  /** `identify` is the last three bytes of the other device's MAC address. */
  sourceInfo?: { identify: string; sourceId: number; sourceType: LayerSourceType; sn?: string };
}

interface InputSettings {
  isInterlace?: OnOff;
  removeInterlace?: { enable: OnOff };
  cutout?: CutoutSettings;
  threeD?: { presetSource: ThreeDSource; actualSource: ThreeDSource };
  hdrOverrides?: HdrOverrides;
  metadata?: { type: HdrMetadataField; para: number }[];
  compatibilityMode?: OnOff;
  interfaceMacMosaic?: InterfaceMosaic;
  /** The inputs that a merged source is made of. */
  mosaicSourceList?: MergedCell[];
  /** The computer that feeds the input, for remote control. */
  reverseControl?: { ip: string; port: number; enable: OnOff };
  inputDriver?: { driverMode: number; swingLevel: number; CDRLevel: number; EQLevel: number };
  /** What is on the USB drive of an input that plays files. */
  fileList?: PlayerFile[];
}

export interface PlayerFile {
  /** Its place on the drive, from 0. */
  index: number;
  name: string;
  playState: PlayState;
}

/** What the player of an input has loaded. An input that only looks like a player has no file. */
export interface PlayerEntry {
  interfaceId: number;
  currentFileInfo?: PlayerFile;
}

export interface MergedCell {
  /** The `interfaceId` of the input. */
  id: number;
  /** Within the merged picture. */
  pos: Rectangle;
}

export interface ThreeDSource {
  sourceFormat: ThreeDSourceFormat;
}

/** One half of a picture that two inputs carry side by side. */
export interface InterfaceMosaic {
  interfaceId: number;
  row: number;
  column: number;
  /** 0 is the left half, 1 the right. */
  index: number;
  enable: OnOff;
  position: Rectangle;
  /** 1 to 16, or 0 for none. */
  mosaicGroup: number;
}

interface OutputSettings {
  testPattern?: InterfaceTestPattern;
  hdmiOutputDriver?: {
    outputMode: number;
    mode: number;
    deEmphasisLevel: number;
    swingLevel: number;
    resistanceLevel: number;
  };
  /** The level is a number in requests and reports, and a text here. */
  dpOutputDriver?: { mode: number; preEmphasisLevel: string };
  sendMode?: OptSendMode;
  /** Of a multiviewer output: its windows keep the shape of their sources. */
  aspectRatioLocked?: OnOff;
}

export interface InterfaceTestPattern {
  enable: OnOff;
  type: TestPatternType;
  bright: number;
  grid: number;
  gridLineWidth: number;
  speed: number;
}

interface NetworkSettings {
  netInfo?: { mac: string; dhcp: number; ip: string; netmask: string; gateway: string };
  streamInfo?: StreamInfo;
  /** The SDP file that the device holds. Without one the name is empty. */
  fileInfo?: { fileName: string };
}

export interface StreamInfo {
  destIp: string;
  port: number;
  /** "0.0.0.0" is any sender. */
  srcIp: string;
  colorSpace: number;
  colorDepth: number;
  SSRC: number;
  packetType: number;
  packetReadSchedual: number;
  packetMode: number;
}

/** Whether the stream of an input arrives. */
export interface StreamStatus {
  interfaceId: number;
  state: PullStreamState;
  /** The signal that the input had then. With another signal the state may be another, too. */
  signal: SignalState;
}

/** Connectors that share their bandwidth. */
export interface PhysicalGroup {
  physicalGroupId: number;
  mainInterfaceId: number;
  connectors: { slot: number; connector: number }[];
}

export type InterfaceDriverDetail = Pick<InterfaceRecord, 'dpOutputDriver' | 'hdmiOutputDriver'>;
