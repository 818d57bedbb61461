import type { AudioChannelState, AudioChannelType, AudioMuteState } from '../../../foundation/enums/audio';
import type {
  ColorDepth,
  ColorGamut,
  ColorRange,
  ColorSpace,
  DynamicRangeMode,
  HdcpMode,
  ThreeDSourceFormat,
} from '../../../foundation/enums/colour';
import type { ConnectorBackupRole, ConnectorCapacity } from '../../../foundation/enums/deviceData';
import type {
  InterfaceCategory,
  InterfaceType,
  LinkState,
  SdiMatrixSourceType,
  SignalState,
  SourceBackupSwitchMode,
} from '../../../foundation/enums/interface';
import type { PlayState } from '../../../foundation/enums/player';
import type { OptSendMode } from '../../../foundation/enums/ports';
import type { OnOff, TestPatternType } from '../../../foundation/enums/screen';
import type { LayerSourceType, LiveBkgType, SourceLinkMode } from '../../../foundation/enums/source';
import type { HdrMetadataField, TimingSelect } from '../../../foundation/enums/timing';
import type { InterfaceRecord } from '../../../foundation/types/interface';
import type { BackupSourceType } from '../../../foundation/types/sourceBackup';
import {
  CHANNEL_LEVELS,
  CONNECTOR_PLACE,
  CUTOUT,
  HDR,
  presetAndActual,
  RECTANGLE,
  THUMB_TIMING,
  TIMING,
} from './commonShapes';
import { anything, divisible, ID, optional, repeating, type Shape, shapeOf } from './shape';

/** A crop: a named rectangle of an input that can be used as a source. */
export const CROP_SOURCE = shapeOf({
  /** The id of the crop, which is above 0. */
  cropId: ID,
  /** The input from which the crop is cut. */
  cropIdObj: { sourceId: 0 },
  name: '',
  /** The margins of a crop, in parts of 100000 of the source's width and height. */
  crop: { xRatio: 0, yRatio: 0, widthRatio: 0, heightRatio: 0 },
});

export const CHANNEL = shapeOf({
  channelId: 0,
  /** The channel's number, from 0 for each type. */
  channelIndex: 0,
  channelType: 0 as AudioChannelType,
  channelLabel: '',
  isMute: 0 as AudioMuteState,
  testAudioEnable: 0 as OnOff,
  state: 0 as AudioChannelState,
});

/** One half of the picture of a large computer display, which two inputs carry side by side. */
export const MAC_MOSAIC = shapeOf({
  interfaceId: 0,
  row: 0,
  column: 0,
  /** The half of the picture: 0 is the left one, 1 the right one. */
  index: 0,
  enable: 0 as OnOff,
  position: RECTANGLE,
  /** The group of the input: 1 to 16, or 0 for none. */
  mosaicGroup: 0,
});

export const PLAYER_FILE = shapeOf({
  /** The file's place on the drive, from 0. */
  index: 0,
  name: '',
  playState: 0 as PlayState,
});

/** The file that the player of an input has loaded. An input that only looks like a player has none. */
export const PLAYER = shapeOf({ interfaceId: ID, currentFileInfo: optional(PLAYER_FILE) });

/** The state of a file that is played. A report of this kind may leave the signal as it is. */
export const FILE_STATE = shapeOf({ interfaceId: ID, currentFileInfo: optional(PLAYER_FILE), state: optional(0) });

/** The settings by which an input replaces parts of its source's HDR metadata. */
const HDR_OVERRIDES = {
  dynamicRange: 0 as DynamicRangeMode,
  pqMode: 0 as OnOff,
  maxCllOverWrite: 0 as OnOff,
  maxCll: 0,
};

/** The HDR settings of an input, with what replaces the statements of its signal. */
export const HDR_CONFIG = shapeOf({ interfaceId: ID, hdr: optional(HDR), ...HDR_OVERRIDES });

/** An input, output or other connector of a device. */
export const WHOLE_INTERFACE = shapeOf({
  /** The interface's id, which is unique only within its device. */
  interfaceId: ID,
  logicInterfaceId: optional(0),
  sn: '',
  interfaceIdObj: CONNECTOR_PLACE,
  /** The slot. This field and the next two repeat data of the connector. */
  slotId: 0,
  modelId: 0,
  type: 0 as InterfaceType,
  general: divisible({ name: '' }),
  /** The name of the output's kind, if the device does not use the usual one. */
  typeString: optional(''),
  auxiliaryInfo: divisible({
    /** The label on the device, such as "IN 1-2". */
    alias: '',
    connectorInfo: {
      type: 0 as InterfaceType,
      interfaceType: 0 as InterfaceCategory,
      capacity: 0 as ConnectorCapacity,
      workMode: 0 as ConnectorBackupRole,
      /** The interface whose picture this one repeats in copy mode. */
      copyInfo: optional({ id: 0 }),
      subCardModelId: 0,
    },
    group: { id: 0, physicalGroupId: 0 },
    /** The screen to which an output belongs. */
    screenInfo: optional({ name: '' }),
  }),
  state: 0 as SignalState,
  linkState: 0 as LinkState,
  /** The timing that was set last, and how it was chosen. */
  timingSelect: { select: 0 as TimingSelect },
  /** The timing that the EDID of an input asks the source for. */
  presetTiming: TIMING,
  presetThumbTiming: THUMB_TIMING,
  actualTiming: TIMING,
  actualThumbTiming: THUMB_TIMING,
  hdcp: { preset: 0 as HdcpMode, actual: 0 as HdcpMode, enable: 0 as OnOff },
  crops: [CROP_SOURCE],
  linkInfo: {
    /** Whether the interface is linked. A linked one stands for the input of another device. */
    isLink: 0 as SourceLinkMode,
    /** Whether the device shares the input with others. */
    shared: 0 as OnOff,
    /** The source of a linked interface. `identify` is the last three bytes of the other device's MAC address. */
    sourceInfo: optional({
      identify: '',
      sourceId: 0,
      sourceType: 0 as LayerSourceType,
      sn: anything<string | undefined>(),
    }),
  },
  audio: optional({
    enable: 0 as OnOff,
    /** Whether the interface's sound can be chosen for a screen. */
    isAudioSource: anything<boolean | undefined>(),
    /** The interface whose sound is sent with this one's picture. */
    sourceId: 0,
    actualChannelNum: 0,
    /** The sampling rate in kilohertz. */
    sampling: 0,
    channelInfo: [CHANNEL],
  }),
  colorSpace: presetAndActual<ColorSpace>(),
  colorDepth: presetAndActual<ColorDepth>(),
  colorRange: presetAndActual<ColorRange>(),
  colorGamut: presetAndActual<ColorGamut>(),
  colorDynamicRange: presetAndActual<DynamicRangeMode>(),
  hdr: HDR,
  isInterlace: optional(0 as OnOff),
  removeInterlace: optional({ enable: 0 as OnOff }),
  imageQuality: optional({
    /** The gamma value, multiplied by `gammaScale`. */
    gamma: 0,
    gammaScale: 100,
    saturation: 0,
    hue: 0,
    contrast: CHANNEL_LEVELS,
    brightness: CHANNEL_LEVELS,
    shadow: CHANNEL_LEVELS,
    highLight: CHANNEL_LEVELS,
  }),
  cutout: optional(CUTOUT),
  threeD: optional({
    presetSource: { sourceFormat: 0 as ThreeDSourceFormat },
    actualSource: { sourceFormat: 0 as ThreeDSourceFormat },
  }),
  hdrOverrides: optional(HDR_OVERRIDES),
  metadata: optional([{ type: 0 as HdrMetadataField, para: 0 }]),
  /** The inputs of which a merged source consists. */
  mosaicSourceList: optional([
    {
      /** The `interfaceId` of the input. */
      id: ID,
      /** The position within the merged picture. */
      pos: RECTANGLE,
    },
  ]),
  compatibilityMode: optional(0 as OnOff),
  interfaceMacMosaic: optional(MAC_MOSAIC),
  /** The computer that feeds the input, for remote control. */
  reverseControl: optional({ ip: '', port: 0, enable: 0 as OnOff }),
  inputDriver: optional({
    driverMode: 0,
    swingLevel: 0,
    CDRLevel: 0,
    EQLevel: 0,
  }),
  /** The files on the USB drive of an input that plays them. */
  fileList: optional([PLAYER_FILE]),
  testPattern: optional({
    enable: 0 as OnOff,
    type: 0 as TestPatternType,
    bright: 0,
    grid: 0,
    gridLineWidth: 0,
    speed: 0,
  }),
  hdmiOutputDriver: optional({
    outputMode: 0,
    mode: 0,
    deEmphasisLevel: 0,
    swingLevel: 0,
    resistanceLevel: 0,
  }),
  /** The level of a DisplayPort output. The pre-emphasis is a number in requests and reports, and a text here. */
  dpOutputDriver: optional({ mode: 0, preEmphasisLevel: '0' }),
  sendMode: optional(0 as OptSendMode),
  /** Whether the windows of a multiviewer output keep the shape of their sources. */
  aspectRatioLocked: optional(0 as OnOff),
  netInfo: optional({ mac: '', dhcp: 0, ip: '', netmask: '', gateway: '' }),
  streamInfo: optional({
    destIp: '',
    port: 0,
    /** The address of the sender. "0.0.0.0" means any sender. */
    srcIp: '',
    colorSpace: 0,
    colorDepth: 0,
    SSRC: 0,
    /** The number by which packets name their content. 0 is one of these, so a missing one is not 0. */
    packetType: optional(0),
    packetReadSchedual: 0,
    packetMode: 0,
  }),
  /** The SDP file on the device. The name is empty without one. */
  fileInfo: optional({ fileName: '' }),
  /** Whether the device allows no changes of the settings. */
  disabledAttribute: anything<boolean | undefined>(),
});

export const INTERFACE: Shape<InterfaceRecord> = repeating(WHOLE_INTERFACE, {
  slotId: ['interfaceIdObj', 'slotId'],
  modelId: ['auxiliaryInfo', 'connectorInfo', 'subCardModelId'],
  type: ['auxiliaryInfo', 'connectorInfo', 'type'],
});

/** A group of connectors that share their bandwidth. */
export const PHYSICAL_GROUP = shapeOf({
  physicalGroupId: ID,
  mainInterfaceId: 0,
  connectors: [{ slot: 0, connector: 0 }],
});

/** A source of a live background. Its primary source is left out where that is the one that is shown. */
const LIVE_BKG_SOURCE = repeating(
  shapeOf({
    id: 0,
    type: 0 as LayerSourceType,
    /** The output on which the source is shown. */
    outputId: 0,
    primary: { sourceId: 0, sourceType: 0 as LayerSourceType },
  }),
  { primary: { sourceId: ['id'], sourceType: ['type'] } },
);

/** A background of live sources, which fills one of the slots of a screen. */
export const LIVE_BKG = shapeOf({
  /** The id of the background. It is above 0 once the device has stored it. */
  id: ID,
  /** The number of the slot, from 1. */
  serial: 0,
  screenGuid: '',
  type: 0 as LiveBkgType,
  name: '',
  isUsed: 0 as OnOff,
  sourceList: [LIVE_BKG_SOURCE],
});

/** A group of sources that the operator has made. */
export const SOURCE_GROUP = shapeOf({
  groupId: ID,
  groupName: '',
  /** The group that contains this one, or -1 at the top level. A missing one is not 0, because that is no group. */
  parentId: -1,
  order: 0,
  /** The sources of the group. A source without a type is an input. */
  sourceList: [{ sourceId: ID, sourceType: optional(0 as LayerSourceType), zorder: optional(0) }],
  /** Whether the sources of the group cannot be used now. */
  disabled: optional(false),
  /** Whether live pictures of other devices are wanted, too. */
  showMutiDeviceEcho: optional(false),
});

const SDI_MATRIX_SOURCE = { sourceId: 0, sourceType: 0 as SdiMatrixSourceType, sourceName: '' };

/** A group of sources of one kind. A group without entries is itself a source. */
export const SDI_MATRIX_GROUP = shapeOf({
  ...SDI_MATRIX_SOURCE,
  sourceInfo: [SDI_MATRIX_SOURCE],
});

/** The source of one output. */
export const SDI_MATRIX_OUTPUT = shapeOf({ interfaceId: ID, sourceType: 0 as SdiMatrixSourceType, sourceId: 0 });

/** The backup setting of a device. It is always sent whole, including fields that the console does not know. */
export const SOURCE_BACKUP = shapeOf({
  enable: 0 as OnOff,
  primaryFirst: optional(0 as OnOff),
  /** The pairs of inputs and the rows of their crops, in one list. */
  backup: [
    {
      /** The id of the pair, which some devices do not give. */
      id: optional(0),
      /** The pair of inputs that a row for a crop follows. */
      parentId: optional(0),
      primarySourceId: 0,
      primarySourceType: 0 as BackupSourceType,
      backupSourceId: 0,
      backupSourceType: 0 as BackupSourceType,
      switchMode: 0 as SourceBackupSwitchMode,
      /** The source on air. An id and type of 0 leave the choice to the device. */
      usingSourceId: 0,
      usingSourceType: 0 as LayerSourceType.empty | BackupSourceType,
      /** Whether the device returns to the main source as soon as that has a signal. */
      primaryFirst: 0 as OnOff,
      primarySourceName: anything<string | undefined>(),
      primarySourceState: anything<SignalState | undefined>(),
      backupSourceName: anything<string | undefined>(),
      backupSourceState: anything<SignalState | undefined>(),
    },
  ],
});

const BACKUP_SWITCH_END = {
  /** The role of the source. 1 means the main source. */
  type: 0,
  source: { name: '' },
  /** The function of the layer: 1 is cut and fill, anything else keying. */
  funcType: 0,
};

/** A layer that prevented the device from switching a pair to its other source. */
export const FAILED_BACKUP_SWITCH = shapeOf({
  originalSource: BACKUP_SWITCH_END,
  /** The unusable sources. A `reason` of 1 is a conflict of functions, anything else a lack of resources. */
  targetSource: [{ ...BACKUP_SWITCH_END, reason: 0 }],
  screenInfo: { id: 0, name: '' },
  layerInfo: { id: 0, name: '' },
});
