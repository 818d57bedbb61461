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
  /** The interface's id, which is unique only within its device. */
  interfaceId: number;
  logicInterfaceId?: number;
  sn: string;
  interfaceIdObj: { slotId: number; connectorId: number };
  /** The slot. This field and the next two repeat data of the connector. */
  slotId: number;
  modelId: number;
  type: InterfaceType;
  general: { name: string };
  /** The name of the output's kind, if the device does not use the usual one. */
  typeString?: string;
  auxiliaryInfo: {
    /** The label on the device, such as "IN 1-2". */
    alias: string;
    connectorInfo: {
      type: InterfaceType;
      interfaceType: InterfaceCategory;
      capacity: ConnectorCapacity;
      workMode: ConnectorBackupRole;
      /** The interface whose picture this one repeats in copy mode. */
      copyInfo?: { id: number };
      subCardModelId: number;
    };
    group: { id: number; physicalGroupId: number };
    /** The screen to which an output belongs. */
    screenInfo?: { name: string };
  };
  state: SignalState;
  linkState: LinkState;
  /** Whether the device allows no changes of the settings. */
  disabledAttribute?: boolean;

  /** The timing that was set last, and how it was chosen. */
  timingSelect: { select: TimingSelect };
  /** The timing that the EDID of an input asks the source for. */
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
  /** Whether the interface is linked. A linked one stands for the input of another device. */
  isLink: SourceLinkMode;
  /** Whether the device shares the input with others. */
  shared: OnOff;
  /** The source of a linked interface. `identify` is the last three bytes of the other device's MAC address. */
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
  /** The inputs of which a merged source consists. */
  mosaicSourceList?: MergedCell[];
  /** The computer that feeds the input, for remote control. */
  reverseControl?: { ip: string; port: number; enable: OnOff };
  inputDriver?: { driverMode: number; swingLevel: number; CDRLevel: number; EQLevel: number };
  /** The files on the USB drive of an input that plays them. */
  fileList?: PlayerFile[];
}

export interface PlayerFile {
  /** The file's place on the drive, from 0. */
  index: number;
  name: string;
  playState: PlayState;
}

/** The file that the player of an input has loaded. An input that only looks like a player has none. */
export interface PlayerEntry {
  interfaceId: number;
  currentFileInfo?: PlayerFile;
}

export interface MergedCell {
  /** The `interfaceId` of the input. */
  id: number;
  /** The position within the merged picture. */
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
  /** The half of the picture: 0 is the left one, 1 the right one. */
  index: number;
  enable: OnOff;
  position: Rectangle;
  /** The group of the input: 1 to 16, or 0 for none. */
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
  /** The level of a DisplayPort output. The pre-emphasis is a number in requests and reports, and a text here. */
  dpOutputDriver?: { mode: number; preEmphasisLevel: string };
  sendMode?: OptSendMode;
  /** Whether the windows of a multiviewer output keep the shape of their sources. */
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
  /** The SDP file on the device. The name is empty without one. */
  fileInfo?: { fileName: string };
}

export interface StreamInfo {
  destIp: string;
  port: number;
  /** The address of the sender. "0.0.0.0" means any sender. */
  srcIp: string;
  colorSpace: number;
  colorDepth: number;
  SSRC: number;
  /** The number by which packets name their content. 0 is one of these, so a missing one is not 0. */
  packetType?: number;
  packetReadSchedual: number;
  packetMode: number;
}

/** Whether the stream of an input arrives. */
export interface StreamStatus {
  interfaceId: number;
  state: PullStreamState;
  /** The signal that the input had at that time. With another signal the state may be out of date. */
  signal: SignalState;
}

/** A group of connectors that share their bandwidth. */
export interface PhysicalGroup {
  physicalGroupId: number;
  mainInterfaceId: number;
  connectors: { slot: number; connector: number }[];
}

export type InterfaceDriverDetail = Pick<InterfaceRecord, 'dpOutputDriver' | 'hdmiOutputDriver'>;
