import type { InputImageQuality } from '../../../foundation/types/inputPicture';
import type {
  InterfaceMosaic,
  InterfaceRecord,
  MergedCell,
  PhysicalGroup,
  PlayerEntry,
  PlayerFile,
  StreamInfo,
  ThreeDSource,
} from '../../../foundation/types/interface';
import type { AudioChannel, InterfaceAudio } from '../../../foundation/types/interfaceAudio';
import type { SdiMatrixOutput, SdiMatrixSourceGroup } from '../../../foundation/types/sdiMatrix';
import type { HdrOverrides, HdrSettings } from '../../../foundation/types/signalColour';
import type { CropSourceRecord, LiveBkgItem, LiveBkgSource, SourceGroup } from '../../../foundation/types/source';
import type { FailedBackupSwitch, SourceBackupSetting } from '../../../foundation/types/sourceBackup';
import {
  CHANNEL_LEVELS,
  CONNECTOR_PLACE,
  CUTOUT,
  HDR,
  PRESET_AND_ACTUAL,
  RECTANGLE,
  THUMB_TIMING,
  TIMING,
} from './commonShapes';
import { ANYTHING, divisible, ID, optional, repeating, shapeOf } from './shape';

export const CROP_SOURCE = shapeOf<CropSourceRecord>({
  cropId: ID,
  cropIdObj: { sourceId: 0 },
  name: '',
  crop: { xRatio: 0, yRatio: 0, widthRatio: 0, heightRatio: 0 },
});

const CHANNEL = shapeOf<AudioChannel>({
  channelId: 0,
  channelIndex: 0,
  channelType: 0,
  channelLabel: '',
  isMute: 0,
  testAudioEnable: 0,
  state: 0,
});

/** The part that an input has in the picture of a large computer display. */
export const MAC_MOSAIC = shapeOf<InterfaceMosaic>({
  interfaceId: 0,
  row: 0,
  column: 0,
  index: 0,
  enable: 0,
  position: RECTANGLE,
  mosaicGroup: 0,
});

const PLAYER_FILE = shapeOf<PlayerFile>({ index: 0, name: '', playState: 0 });

export const PLAYER = shapeOf<PlayerEntry>({ interfaceId: ID, currentFileInfo: optional(PLAYER_FILE) });

/** The state of a file that is played. A report of this kind may leave the signal as it is. */
export const FILE_STATE = shapeOf<PlayerEntry & { state?: number }>({
  ...{ interfaceId: ID, currentFileInfo: optional(PLAYER_FILE) },
  state: optional<number>(0),
});

const HDR_OVERRIDES = { dynamicRange: 0, pqMode: 0, maxCllOverWrite: 0, maxCll: 0 };
/** The HDR settings of an input, with what replaces the statements of its signal. */
export const HDR_CONFIG = shapeOf<HdrOverrides & { interfaceId: number; hdr?: HdrSettings }>({
  ...{ interfaceId: ID, hdr: optional(HDR) },
  ...HDR_OVERRIDES,
});

const WHOLE_INTERFACE = shapeOf<InterfaceRecord>({
  interfaceId: ID,
  logicInterfaceId: optional<number>(0),
  sn: '',
  interfaceIdObj: CONNECTOR_PLACE,
  slotId: 0,
  modelId: 0,
  type: 0,
  general: divisible<InterfaceRecord['general']>({ name: '' }),
  typeString: optional<string>(''),
  auxiliaryInfo: divisible<InterfaceRecord['auxiliaryInfo']>({
    alias: '',
    connectorInfo: {
      type: 0,
      interfaceType: 0,
      capacity: 0,
      workMode: 0,
      copyInfo: optional<{ id: number }>({ id: 0 }),
      subCardModelId: 0,
    },
    group: { id: 0, physicalGroupId: 0 },
    screenInfo: optional<{ name: string }>({ name: '' }),
  }),
  state: 0,
  linkState: 0,
  timingSelect: { select: 0 },
  presetTiming: TIMING,
  presetThumbTiming: THUMB_TIMING,
  actualTiming: TIMING,
  actualThumbTiming: THUMB_TIMING,
  hdcp: { preset: 0, actual: 0, enable: 0 },
  crops: [CROP_SOURCE],
  linkInfo: {
    isLink: 0,
    shared: 0,
    sourceInfo: optional<NonNullable<InterfaceRecord['linkInfo']['sourceInfo']>>({
      identify: '',
      sourceId: 0,
      sourceType: 0,
      sn: ANYTHING,
    }),
  },
  audio: optional<InterfaceAudio>({
    enable: 0,
    isAudioSource: ANYTHING,
    sourceId: 0,
    actualChannelNum: 0,
    sampling: 0,
    channelInfo: [CHANNEL],
  }),
  colorSpace: PRESET_AND_ACTUAL,
  colorDepth: PRESET_AND_ACTUAL,
  colorRange: PRESET_AND_ACTUAL,
  colorGamut: PRESET_AND_ACTUAL,
  colorDynamicRange: PRESET_AND_ACTUAL,
  hdr: HDR,

  isInterlace: optional<number>(0),
  removeInterlace: optional(shapeOf<{ enable: number }>({ enable: 0 })),
  imageQuality: optional<InputImageQuality>({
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
  threeD: optional<{ presetSource: ThreeDSource; actualSource: ThreeDSource }>({
    presetSource: { sourceFormat: 0 },
    actualSource: { sourceFormat: 0 },
  }),
  hdrOverrides: optional<HdrOverrides>(HDR_OVERRIDES),
  metadata: optional<NonNullable<InterfaceRecord['metadata']>>([{ type: 0, para: 0 }]),
  mosaicSourceList: optional<MergedCell[]>([{ id: ID, pos: RECTANGLE }]),
  compatibilityMode: optional<number>(0),
  interfaceMacMosaic: optional(MAC_MOSAIC),
  reverseControl: optional(shapeOf<{ ip: string; port: number; enable: number }>({ ip: '', port: 0, enable: 0 })),
  inputDriver: optional<NonNullable<InterfaceRecord['inputDriver']>>({
    driverMode: 0,
    swingLevel: 0,
    CDRLevel: 0,
    EQLevel: 0,
  }),
  fileList: optional<PlayerFile[]>([PLAYER_FILE]),
  testPattern: optional(
    shapeOf<NonNullable<InterfaceRecord['testPattern']>>({
      enable: 0,
      type: 0,
      bright: 0,
      grid: 0,
      gridLineWidth: 0,
      speed: 0,
    }),
  ),
  hdmiOutputDriver: optional<NonNullable<InterfaceRecord['hdmiOutputDriver']>>({
    outputMode: 0,
    mode: 0,
    deEmphasisLevel: 0,
    swingLevel: 0,
    resistanceLevel: 0,
  }),
  dpOutputDriver: optional<{ mode: number; preEmphasisLevel: string }>({ mode: 0, preEmphasisLevel: '0' }),
  sendMode: optional<number>(0),
  aspectRatioLocked: optional<number>(0),
  netInfo: optional<NonNullable<InterfaceRecord['netInfo']>>({ mac: '', dhcp: 0, ip: '', netmask: '', gateway: '' }),
  streamInfo: optional<StreamInfo>({
    destIp: '',
    port: 0,
    srcIp: '',
    colorSpace: 0,
    colorDepth: 0,
    SSRC: 0,
    packetType: optional<number>(0),
    packetReadSchedual: 0,
    packetMode: 0,
  }),
  fileInfo: optional<{ fileName: string }>({ fileName: '' }),
});

export const INTERFACE = repeating(WHOLE_INTERFACE, {
  slotId: ['interfaceIdObj', 'slotId'],
  modelId: ['auxiliaryInfo', 'connectorInfo', 'subCardModelId'],
  type: ['auxiliaryInfo', 'connectorInfo', 'type'],
});

export const PHYSICAL_GROUP = shapeOf<PhysicalGroup>({
  physicalGroupId: ID,
  mainInterfaceId: 0,
  connectors: [{ slot: 0, connector: 0 }],
});

/** A source of a live background. Its primary source is left out where that is the one that is shown. */
const LIVE_BKG_SOURCE = repeating(
  shapeOf<LiveBkgSource>({ id: 0, type: 0, outputId: 0, primary: { sourceId: 0, sourceType: 0 } }),
  { primary: { sourceId: ['id'], sourceType: ['type'] } },
);

/** A live background, made of live sources. */
export const LIVE_BKG = shapeOf<LiveBkgItem>({
  id: ID,
  serial: 0,
  screenGuid: '',
  type: 0,
  name: '',
  isUsed: 0,
  sourceList: [LIVE_BKG_SOURCE],
});

export const SOURCE_GROUP = shapeOf<SourceGroup>({
  groupId: ID,
  groupName: '',
  // A group without a parent stands at the top level, because 0 is no group.
  parentId: -1,
  order: 0,
  sourceList: [{ sourceId: ID, sourceType: optional<number>(0), zorder: optional<number>(0) }],
  disabled: optional(false),
  showMutiDeviceEcho: optional(false),
});

const SDI_MATRIX_SOURCE = { sourceId: 0, sourceType: 0, sourceName: '' };

export const SDI_MATRIX_GROUP = shapeOf<SdiMatrixSourceGroup>({
  ...SDI_MATRIX_SOURCE,
  sourceInfo: [SDI_MATRIX_SOURCE],
});

export const SDI_MATRIX_OUTPUT = shapeOf<SdiMatrixOutput>({ interfaceId: ID, sourceType: 0, sourceId: 0 });

export const SOURCE_BACKUP = shapeOf<SourceBackupSetting>({
  enable: 0,
  primaryFirst: optional<number>(0),
  backup: [
    {
      id: optional<number>(0),
      parentId: optional<number>(0),
      primarySourceId: 0,
      primarySourceType: 0,
      backupSourceId: 0,
      backupSourceType: 0,
      switchMode: 0,
      usingSourceId: 0,
      usingSourceType: 0,
      primaryFirst: 0,
    },
  ],
});

const BACKUP_SWITCH_END = { type: 0, source: { name: '' }, funcType: 0 };

export const FAILED_BACKUP_SWITCH = shapeOf<FailedBackupSwitch>({
  originalSource: BACKUP_SWITCH_END,
  targetSource: [{ ...BACKUP_SWITCH_END, reason: 0 }],
  screenInfo: { id: 0, name: '' },
  layerInfo: { id: 0, name: '' },
});
